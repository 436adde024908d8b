import { Component, inject, viewChild } from '@angular/core';
import { IonInput } from '@ionic/angular/ion-input';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { DialogProvider } from '../../../providers/dialog-provider';
import { EamServer, MOBILE } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { refusedWith } from '../../../providers/server/request-failure';
import { ServiceUrlProvider } from '../../../providers/server/service-url-provider';
import { settings } from '../../../settings';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    UserPasswordLostPage: Opening<Record<string, never>, { login?: string }>;
  }
}

/** Asks the server to send a new password by mail, for somebody who can't sign in. */
@Component({
  selector: 'page-user-password-lost',
  imports: [SCREEN_PARTS],
  templateUrl: './user-password-lost.page.html',
})
export class UserPasswordLostPage {
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly input = viewChild.required(IonInput);

  readonly resetting = new Action();
  /** Only the first cloud server knows its users by their phone numbers, too. */
  readonly takesPhone = inject(ServiceUrlProvider).purl === settings.cloud_url;
  login?: string;

  ionViewDidEnter(): void {
    void this.input().setFocus();
  }

  async resetPasswd(): Promise<void> {
    await this.resetting.run(async () => {
      const { login } = this;
      try {
        const body = { pxz: settings.password_reset_token, login };
        await this.server.patch(`${MOBILE}/admin/employees/current/password/`, body, { authorized: false });
      } catch (failure) {
        if (!refusedWith(failure, 404)) throw failure;
        this.dialogCtrl.errorAlert(404, 'NO_USER_FOUND');
        return;
      }
      await this.dialogCtrl.stdAlert('SUCCESS', 'PASSWORD_SUCCESSFULLY_RESETTED', 'OK');
      await this.navigation.closePage<'UserPasswordLostPage'>(this, { login });
    });
  }
}
