import { Injectable } from '@angular/core';

/** Addresses that this app doesn't show itself. */
@Injectable({ providedIn: 'root' })
export class WebBrowser {
  /** In the in-app browser. */
  async open(url: string): Promise<void> {
    const { Browser } = await import('@capacitor/browser');
    await Browser.open({ url });
  }

  /** In the system's browser, or whatever app takes such links. */
  openOutside(url: string): void {
    if (/^https?:/.test(url)) open(url, '_blank', 'noopener');
    else location.href = url;
  }
}
