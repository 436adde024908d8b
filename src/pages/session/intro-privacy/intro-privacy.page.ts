import { Component, inject } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import '../../../components/icons';
import { AppControl } from '../../../platform/app-control';
import { WebBrowser } from '../../../platform/web-browser';
import { DeviceStorage } from '../../../providers/device-storage';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { settings } from '../../../settings';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    IntroPrivacyPage: Opening;
  }
}

/** What users of a Chinese device have to agree to before they see anything else. */
@Component({
  selector: 'page-intro-privacy',
  imports: [SCREEN_PARTS],
  template: `
    <ion-content>
      <div class="notice-text">
        <h1>温馨提示</h1>
        <p>
          欢迎使用Tarvo®（晟途悦）！岑朗非常重视您的个人信息和隐私保护。在您使用我们的服务之前，请仔细阅读
          <a role="button" tabindex="0" (click)="openPrivacy()" (keydown.enter)="openPrivacy()"
            >《隐私政策》<ion-icon name="open-outline" aria-hidden="true"
          /></a>
          ，了解我们如何收集和使用您的信息。登录后，您也可以在系统设置中找到该隐私政策的链接。
        </p>
        <ion-button expand="block" (click)="agreePrivacy()">同意</ion-button>
        <ion-button expand="block" fill="outline" (click)="disagree()">不同意</ion-button>
      </div>
    </ion-content>
  `,
  styles: `
    .notice-text {
      display: flex;
      flex-direction: column;
      justify-content: center;
      gap: 8px;
      min-height: 100%;
      max-width: 480px;
      margin: auto;
      padding: 24px;
      line-height: 1.8;
    }

    h1 {
      text-align: center;
      font-size: 1.5rem;
    }

    a {
      color: var(--ion-color-primary);
      cursor: pointer;
    }
  `,
})
export class IntroPrivacyPage {
  private readonly navigation = inject(Navigation);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly storage = inject(DeviceStorage);
  private readonly browser = inject(WebBrowser);
  private readonly app = inject(AppControl);

  openPrivacy(): void {
    void this.browser.open(`${settings.maker_url}/cn/privacy`);
  }

  async agreePrivacy(): Promise<void> {
    localStorage.setItem('saw_privacy', 'true');
    if (await this.storage.get<boolean>('introShown')) {
      await this.navigation.push('LoginPage');
    } else {
      await this.storage.set('introShown', true);
      await this.navigation.push('IntroPage');
    }
  }

  async disagree(): Promise<void> {
    if (await this.dialogCtrl.stdConfirm('CONFIRM', 'ARE_YOU_SURE', 'OK', 'CANCEL')) await this.app.exit();
  }
}
