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

  /** The name of the connected Wi-Fi network; empty where the system keeps it to itself, as browsers do. */
  async wifiName(): Promise<string> {
    if (!Capacitor.isNativePlatform()) return '';
    const { CapacitorWifi } = await import('@capgo/capacitor-wifi');
    return (await CapacitorWifi.getSsid()).ssid;
  }
}
