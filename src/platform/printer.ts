import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';

/** Hands a page to the system's print dialog. */
@Injectable({ providedIn: 'root' })
export class Printer {
  private frame?: HTMLIFrameElement;

  async print(name: string, content: string): Promise<void> {
    if (!Capacitor.isNativePlatform()) return this.printInBrowser(content);
    const { Printer } = await import('@bcyesil/capacitor-plugin-printer');
    await Printer.print({ name, content, orientation: 'landscape' });
  }

  /** The page comes from the server: none of its scripts run. */
  private async printInBrowser(content: string): Promise<void> {
    // The last one had to stay: some systems read the page only after the dialog.
    this.frame?.remove();
    const frame = (this.frame = document.createElement('iframe'));
    frame.sandbox.add('allow-same-origin', 'allow-modals');
    frame.srcdoc = `${content}<style>@page { size: landscape }</style>`;
    Object.assign(frame.style, { position: 'fixed', width: '0', height: '0', border: '0' });
    const loaded = new Promise((resolve) => (frame.onload = resolve));
    document.body.append(frame);
    await loaded;
    frame.contentWindow?.print();
  }
}
