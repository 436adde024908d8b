import { Injectable } from '@angular/core';

/** The number on the app's icon. */
@Injectable({ providedIn: 'root' })
export class AppBadge {
  async set(count: number): Promise<void> {
    const { Badge } = await import('@capawesome/capacitor-badge');
    if ((await Badge.isSupported()).isSupported) await Badge.set({ count });
  }
}
