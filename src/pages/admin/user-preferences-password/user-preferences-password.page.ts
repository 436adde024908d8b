/*
 * Changes the password of the logged-in user. One form object holds the three values, getters
 * derive from it whether they may be sent, and changePasswd sends that same object as the body of
 * the request. After a success the session learns the new password first, then the remembered
 * login, and the page is closed last. The order matters because canLeave asks the same session
 * whether the password has expired. A reply that got lost is remembered, so that a second try can
 * still end well.
 */
import { Component, inject, viewChild } from '@angular/core';
import { IonInput } from '@ionic/angular/ion-input';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { DeviceInfo } from '../../../platform/device-info';
import { Action } from '../../../providers/action';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { EamServer, MOBILE } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { isOffline, refusedWith } from '../../../providers/server/request-failure';
import { LoginMemory } from '../../session/login-memory';
import type { Opening } from '../../../providers/navigation/pages';
import { CONFIG } from '../../../providers/records/site-config';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    UserPreferencesPasswordPage: Opening;
  }
}

const SHORTEST = 6;
/**
 * The two lookaheads ask for at least one letter and one digit, the class then limits all
 * characters: "abc123" passes, "abcdef" and "abc 123" don't. The hyphen stands last in the class
 * so that it means itself and not a range.
 */
const ALLOWED = /^(?=.*[a-zA-Z])(?=.*[0-9])[a-zA-Z0-9!.@#$%&*()^?~-]+$/;

/**
 * The names are the keys of passwordForm. With `as const` they keep their literal types, so a name
 * can index the form without a cast.
 */
const FIELDS = [
  { name: 'old_password', label: 'OLD_PASSWORD', placeholder: 'ENTER_OLD_PASSWORD' },
  { name: 'new_password', label: 'NEW_PASSWORD', placeholder: 'ENTER_NEW_PASSWORD' },
  { name: 'confirm_password', label: 'CONFIRM_PASSWORD', placeholder: 'ENTER_CONFIRM_PASSWORD' },
] as const;

/** Changes the user's password. With an expired one there is no other way on. */
@Component({
  selector: 'page-user-preferences-password',
  imports: [SCREEN_PARTS],
  templateUrl: './user-preferences-password.page.html',
})
export class UserPreferencesPasswordPage {
  private readonly auth = inject(AuthProvider);
  private readonly basicCtrl = inject(BasicDataProvider);
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly memory = inject(LoginMemory);
  private readonly isAndroid = inject(DeviceInfo).isAndroid;
  private readonly oldPassword = viewChild.required(IonInput);

  readonly fields = FIELDS;
  readonly saving = new Action();
  /**
   * Goes to the server as it is, so these keys are also the names in the request.
   */
  readonly passwordForm = { old_password: '', new_password: '', confirm_password: '' };
  showPassword = false;
  /** Sent without an answer. */
  private unanswered = '';

  /** Right after the login the configuration may still be on its way. */
  get pwd_min_length(): number {
    // The minimum is the part before the first "||||": "8||||x" gives 8, while "4||||x" gives 6,
    // as SHORTEST is the floor. An empty or non-numeric part becomes 0 and ends at 6 too.
    const [length] = this.basicCtrl.config(CONFIG.password_rules).split('||||');
    return Math.max(SHORTEST, Number(length) || 0);
  }

  get isStrong(): boolean {
    const { new_password } = this.passwordForm;
    return new_password.length >= this.pwd_min_length && ALLOWED.test(new_password);
  }

  /**
   * Two empty fields match as well; isValid turns them down through isStrong.
   */
  get isConfirmed(): boolean {
    return this.passwordForm.confirm_password === this.passwordForm.new_password;
  }

  get isValid(): boolean {
    return this.passwordForm.old_password !== '' && this.isStrong && this.isConfirmed;
  }

  /**
   * A required viewChild throws when read before the view exists, so the focus waits until the
   * page has been entered.
   */
  ionViewDidEnter(): void {
    if (this.isAndroid) void this.oldPassword().setFocus();
  }

  onPasswordToggle(): void {
    this.showPassword = !this.showPassword;
  }

  async changePasswd(): Promise<void> {
    if (!this.isValid) return;
    await this.saving.run(async () => {
      // Taken out before the request, so that the session and the login memory get this value even
      // if the field is edited while waiting.
      const { new_password } = this.passwordForm;
      try {
        await this.server.put(`${MOBILE}/admin/employees/current/password/`, this.passwordForm);
      } catch (failure) {
        // Without an answer nobody knows whether the server made the change. The password is kept
        // for comparison with the next try, and the failure still goes on to the action.
        if (isOffline(failure)) this.unanswered = new_password;
        // A 403 is taken as the refusal of the old password; other failures leave through the
        // action.
        if (!refusedWith(failure, 403)) throw failure;
        // Only the answer to the first try was lost: the old password has gone already.
        const isChanged = this.unanswered === new_password && (await this.auth.isPassword(new_password));
        // Say "abc123" was sent and the reply got lost. The same "abc123" sent again brings a 403,
        // isPassword confirms it, and the code goes on as after a success. With a different new
        // password the check isn't even made, and the alert leaves the page open.
        if (!isChanged) return void (await this.dialogCtrl.stdAlert('ALERT', 'OLD_PASSWORD_NOT_GOOD', 'CLOSE'));
      }
      this.auth.passwordChanged(new_password);
      // Not awaited: if the login can't be remembered, that is logged and the page closes all the
      // same.
      void this.memory.changePassword(new_password).catch(console.debug);
      void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
      await this.navigation.closePage(this);
    });
  }

  /** Whichever way: nothing may cover the screen either while the password has expired. */
  async canLeave(): Promise<boolean> {
    if (!this.auth.passwordExpired) return true;
    await this.dialogCtrl.stdAlert('ALERT', 'PASSWORD_EXPIRED', 'OK');
    return false;
  }
}
