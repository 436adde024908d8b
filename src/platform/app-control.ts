import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';

const GUARD = 'back-guard';

/** The app as the phone sees it: its back button, its status bar, sending it to the background and ending it. */
@Injectable({ providedIn: 'root' })
export class AppControl {
  private readonly isNative = Capacitor.isNativePlatform();

  /** Gives the status bar its place and colour and takes the splash screen away. */
  async showApp(): Promise<void> {
    if (!this.isNative) return;
    const [{ StatusBar }, { SplashScreen }] = await Promise.all([
      import('@capacitor/status-bar'),
      import('@capacitor/splash-screen'),
    ]);
    await StatusBar.setOverlaysWebView({ overlay: false });
    await this.colourStatusBar();
    await SplashScreen.hide();
  }

  /** In the app's own colour, or in that of a screen which fills the whole display. */
  async colourStatusBar(color = Capacitor.getPlatform() === 'ios' ? '#0084c1' : '#016098'): Promise<void> {
    if (!this.isNative) return;
    const { StatusBar } = await import('@capacitor/status-bar');
    await StatusBar.setBackgroundColor({ color });
  }

  /** The hardware back button; in a browser its own back button takes the same way. */
  async onBackButton(handler: () => void): Promise<void> {
    if (this.isNative) {
      const { App } = await import('@capacitor/app');
      await App.addListener('backButton', handler);
      return;
    }
    // Browsers skip history entries that were added without a touch, so each touch makes sure that there is one.
    addEventListener('pointerdown', () => history.state !== GUARD && history.pushState(GUARD, ''), { capture: true });
    addEventListener('popstate', handler);
  }

  async minimize(): Promise<void> {
    if (!this.isNative) return;
    const { App } = await import('@capacitor/app');
    await App.minimizeApp();
  }

  /** Browsers and iOS don't let an app end itself; there the window is asked to close and may stay. */
  async exit(): Promise<void> {
    if (Capacitor.getPlatform() !== 'android') return window.close();
    const { App } = await import('@capacitor/app');
    await App.exitApp();
  }
}
