import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { standIn } from './stand-in';

interface DeviceDetails {
  platform: string;
  version: string;
  manufacturer: string;
  model: string;
}

/** What kind of device the app runs on. */
@Injectable({ providedIn: 'root' })
export class DeviceInfo {
  /**
   * Must stay above the two flags, which read it as fields initialise in order.
   */
  readonly platform: string = standIn.platform ?? Capacitor.getPlatform();
  readonly isAndroid = this.platform === 'android';
  readonly isIos = this.platform === 'ios';

  async details(): Promise<DeviceDetails> {
    const { Device } = await import('@capacitor/device');
    const { osVersion, manufacturer, model } = await Device.getInfo();
    return { platform: this.platform, version: osVersion, manufacturer, model };
  }
}
