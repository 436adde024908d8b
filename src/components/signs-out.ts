import { Directive, inject } from '@angular/core';
import { NetworkState } from '../platform/network-state';
import { Action } from '../providers/action';
import { DialogProvider } from '../providers/dialog-provider';
import { Navigation } from '../providers/navigation/navigation';
import { AuthProvider } from '../providers/session/auth-provider';

/** A button that ends the session. Each home tab has one. */
@Directive({ selector: '[signsOut]', host: { '(click)': 'logout()' } })
export class SignsOut {
  private readonly auth = inject(AuthProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly network = inject(NetworkState);

  private readonly leaving = new Action();

  async logout(): Promise<void> {
    await this.leaving.run(() => this.leave());
  }

  private async leave(): Promise<void> {
    const isOffline = await this.network.isNone().catch(() => false);
    if (isOffline && !(await this.dialogCtrl.stdConfirm('CONFIRM', 'LOGOUT_WITHOUT_NETWORK', 'LOGOUT', 'CANCEL')))
      return;
    const told = await this.dialogCtrl.whileLoading(
      this.auth.logout().then(
        () => true,
        () => false,
      ),
      'LOGGING_OUT',
    );
    await this.navigation.setRoot('LoginPage');
    if (told) await this.dialogCtrl.presentToast('LOG_OUT_SUCCESSFULLY');
  }
}
