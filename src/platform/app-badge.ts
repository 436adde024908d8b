import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';

/** The number on the app's icon. */
@Injectable({ providedIn: 'root' })
export class AppBadge {
  async set(count: number): Promise<void> {
    const { Badge } = await import('@capawesome/capacitor-badge');
    if (Capacitor.getPlatform() === 'ios') {
      // The first question decides what an iPhone allows, and the badge's own asks for no banner and no sound.
      const { LocalNotifications } = await import('@capacitor/local-notifications');
      await LocalNotifications.requestPermissions().catch(() => undefined);
    }
    if ((await Badge.isSupported()).isSupported) await Badge.set({ count });
  }
}
