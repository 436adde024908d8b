import { Injectable } from '@angular/core';

/** The system's own choice of apps to send a text with. */
@Injectable({ providedIn: 'root' })
export class ShareSheet {
  /** Fails when the user shares nothing, or the device has no such choice. */
  async open(title: string, text: string): Promise<void> {
    const { Share } = await import('@capacitor/share');
    await Share.share({ title, text });
  }
}
