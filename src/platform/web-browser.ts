import { Injectable } from '@angular/core';

/** The in-app browser. */
@Injectable({ providedIn: 'root' })
export class WebBrowser {
  async open(url: string): Promise<void> {
    const { Browser } = await import('@capacitor/browser');
    await Browser.open({ url });
  }
}
