import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';

/** The device's connection. */
@Injectable({ providedIn: 'root' })
export class NetworkState {
  /** "none", "wifi", "cellular" or "unknown". */
  async type(): Promise<string> {
    const { Network } = await import('@capacitor/network');
    return (await Network.getStatus()).connectionType;
  }

  async isNone(): Promise<boolean> {
    return (await this.type()) === 'none';
  }

  /** The name of the connected Wi-Fi network; only Android tells it, and only while its location is on. */
  async wifiName(): Promise<string> {
    if (Capacitor.getPlatform() !== 'android') return '';
    const { CapacitorWifi } = await import('@capgo/capacitor-wifi');
    const { ssid } = await CapacitorWifi.getSsid();
    return ssid === '<unknown ssid>' ? '' : ssid;
  }
}
