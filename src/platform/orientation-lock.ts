import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';

/** Which way the screen may turn. Browsers leave that to the user. */
@Injectable({ providedIn: 'root' })
export class OrientationLock {
  async lock(orientation: 'landscape' | 'portrait'): Promise<void> {
    if (!Capacitor.isNativePlatform()) return;
    const { ScreenOrientation } = await import('@capacitor/screen-orientation');
    await ScreenOrientation.lock({ orientation });
  }
}
