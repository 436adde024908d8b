import { Component, inject } from '@angular/core';
import { IonApp } from '@ionic/angular/ion-app';
import { AppBadge } from '../platform/app-badge';
import { AppControl } from '../platform/app-control';
import { DeviceInfo } from '../platform/device-info';
import { DeviceLocale } from '../platform/device-locale';
import { Navigation } from '../providers/navigation/navigation';
import { PageName } from '../providers/navigation/pages';
import { PageStack } from '../providers/navigation/page-stack';

/** Shows the first screen and prepares the device. */
@Component({
  selector: 'app-root',
  imports: [IonApp, PageStack],
  template: '<ion-app><page-stack kind="root" [first]="rootPage" /></ion-app>',
})
export class AppRootComponent {
  private readonly navigation = inject(Navigation);
  private readonly app = inject(AppControl);
  private readonly device = inject(DeviceInfo);
  private readonly badge = inject(AppBadge);

  readonly rootPage: PageName = mustAcceptPrivacyNotice(inject(DeviceLocale).webViewLanguage)
    ? 'IntroPrivacyPage'
    : 'LoginPage';

  constructor() {
    void this.prepareDevice();
  }

  private async prepareDevice(): Promise<void> {
    // Not every phone lets an app colour its status bar or number its icon: the back button has to work all the same.
    await this.app.showApp().catch(console.debug);
    if (!this.device.isIos) await this.badge.set(0).catch(console.debug);
    await this.app.onBackButton(() => void this.navigation.back());
  }
}

function mustAcceptPrivacyNotice(language: string): boolean {
  return language.split('-')[0] === 'zh' && localStorage.getItem('saw_privacy') === null;
}
