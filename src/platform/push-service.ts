import { Injectable } from '@angular/core';
import { Capacitor, registerPlugin } from '@capacitor/core';

/** The phone maker's push service, as the native shell offers it. */
interface MakerPushPlugin {
  register(): Promise<{ token: string }>;
}

@Injectable({ providedIn: 'root' })
export class PushService {
  /** Registers the device and gives its token; fails where there is no such service. */
  async register(): Promise<string> {
    if (!Capacitor.isPluginAvailable('MakerPush')) throw new Error('No push service on this device');
    return (await registerPlugin<MakerPushPlugin>('MakerPush').register()).token;
  }
}
