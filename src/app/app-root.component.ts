import { afterNextRender, Component, inject, viewChild } from '@angular/core';
import { IonApp } from '@ionic/angular/ion-app';
import { AppBadge } from '../platform/app-badge';
import { AppControl } from '../platform/app-control';
import { DeviceInfo } from '../platform/device-info';
import { DeviceLocale } from '../platform/device-locale';
import { WebBrowser } from '../platform/web-browser';
import { LanguageProvider } from '../providers/language-provider';
import { Navigation } from '../providers/navigation/navigation';
import { PageName } from '../providers/navigation/pages';
import { PageStack } from '../providers/navigation/page-stack';
import { ServiceUrlProvider } from '../providers/server/service-url-provider';

/** Shows the first screen and prepares the device. */
@Component({
  selector: 'app-root',
  imports: [IonApp, PageStack],
  template: '<ion-app><page-stack kind="root" [first]="rootPage" /></ion-app>',
  host: { '(document:click)': 'openLink($event)' },
})
export class AppRootComponent {
  private readonly navigation = inject(Navigation);
  private readonly app = inject(AppControl);
  private readonly device = inject(DeviceInfo);
  private readonly badge = inject(AppBadge);
  private readonly browser = inject(WebBrowser);
  private readonly serviceURL = inject(ServiceUrlProvider);

  readonly rootPage: PageName = mustAcceptPrivacyNotice(inject(DeviceLocale).webViewLanguage)
    ? 'IntroPrivacyPage'
    : 'LoginPage';

  private readonly root = viewChild.required(PageStack);

  constructor() {
    // The first screen waits for its texts: they are on their way while its scripts are.
    const language = inject(LanguageProvider);
    const texts = language.chooseAtStart().then(async () => {
      // The privacy notice is written in Chinese, whatever the device speaks.
      if (this.rootPage === 'IntroPrivacyPage') await language.use('cn');
    });
    afterNextRender(() => this.prepareDevice(texts));
  }

  /** A link in a text of the server must not take the app's own place, and with it what was typed. */
  openLink(event: Event): void {
    const link = event.target instanceof Element ? event.target.closest('.html a[href]') : null;
    if (!link) return;
    event.preventDefault();
    const address = link.getAttribute('href') ?? '';
    const url = address.startsWith('#') ? undefined : urlOf(address, this.serviceURL.purl);
    if (url?.protocol === 'http:' || url?.protocol === 'https:') this.browser.openOutside(url.href);
  }

  private async prepareDevice(texts: Promise<void>): Promise<void> {
    void this.app.onBackButton(() => void this.navigation.back());
    // Not every phone lets an app number its icon or colour its status bar.
    if (!this.device.isIos) this.badge.set(0).catch(console.debug);
    await Promise.all([texts, this.root().open()]).catch(console.debug);
    await this.app.showApp().catch(console.debug);
  }
}

function urlOf(address: string, base: string): URL | undefined {
  try {
    return new URL(address, base);
  } catch {
    return undefined;
  }
}

function mustAcceptPrivacyNotice(language: string): boolean {
  return language.split('-')[0] === 'zh' && localStorage.getItem('saw_privacy') === null;
}
