import { Component, inject, OnDestroy } from '@angular/core';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { BarcodeCamera } from '../../../platform/barcode-camera/barcode-camera';
import { DeviceInfo } from '../../../platform/device-info';
import { DeviceLocale } from '../../../platform/device-locale';
import { NetworkState } from '../../../platform/network-state';
import { Action } from '../../../providers/action';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { BasicDataProvider, LONGEST_WAIT } from '../../../providers/records/basic-data-provider';
import { DeviceStorage } from '../../../providers/device-storage';
import { DialogProvider } from '../../../providers/dialog-provider';
import { LanguageProvider } from '../../../providers/language-provider';
import type { LoginReply, LoginRequest, StoredLogin } from '../../../providers/session/login';
import { Navigation } from '../../../providers/navigation/navigation';
import { RatingProvider } from '../../../providers/session/rating-provider';
import { endsSession } from '../../../providers/offline/refusal';
import { isOffline, RequestFailure } from '../../../providers/server/request-failure';
import { CoverPicture } from '../cover-picture';
import { LoginMemory } from '../login-memory';
import type { Opening } from '../../../providers/navigation/pages';
import { CONFIG } from '../../../providers/records/site-config';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    LoginPage: Opening;
  }
}

/** The first screen, and the one to which logout and expired logins return. */
@Component({
  selector: 'page-login',
  imports: [SCREEN_PARTS, IonCheckbox],
  templateUrl: './login.page.html',
  styleUrl: './login.page.css',
})
export class LoginPage implements OnDestroy {
  private readonly auth = inject(AuthProvider);
  private readonly basicCtrl = inject(BasicDataProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly rating = inject(RatingProvider);
  private readonly language = inject(LanguageProvider);
  private readonly locale = inject(DeviceLocale);
  private readonly network = inject(NetworkState);
  private readonly device = inject(DeviceInfo);
  private readonly camera = inject(BarcodeCamera);
  private readonly storage = inject(DeviceStorage);
  private readonly memory = inject(LoginMemory);
  private readonly cover = inject(CoverPicture);

  readonly signingIn = new Action();
  readonly version_id = this.basicCtrl.getVersion();

  form: StoredLogin = { username: '', password: '', remember_me: false };
  /** More than one account has signed in on this device. */
  btn_switch = false;
  /** The user has been in one of the two fields: whatever the device keeps may be somebody else's. */
  login_changed = false;
  /** The customer's own background; empty for ours. */
  bgImage = '';
  hasTexts = false;
  private ssid = '';

  constructor() {
    void this.prepareTexts();
    void this.prefill();
    void this.memory.accounts().then((accounts) => (this.btn_switch = accounts.length > 1));
    void this.cover.getPathCoverPicture().then((address) => (this.bgImage = address));
  }

  ngOnDestroy(): void {
    URL.revokeObjectURL(this.bgImage);
  }

  setLoginChange(): void {
    this.login_changed = true;
  }

  async login(): Promise<void> {
    await this.signingIn.run(async () => {
      const type = await this.network.type().catch(() => '');
      if (type === 'wifi') this.ssid = await this.network.wifiName().catch(() => this.ssid);
      await this.real_login();
    });
  }

  openConfiguration(): void {
    void this.navigation.openModal('ConfigurationPage');
  }

  /** Takes the user name from an employee's badge. */
  async scanQr(): Promise<void> {
    try {
      const code = await this.camera.read('SCAN_QR_CODE_EMPLOYEE');
      if (code !== null) this.fill(code.trim());
    } catch (error) {
      console.debug('No code was read', error);
    }
  }

  async openPwdLost(): Promise<void> {
    const result = await this.navigation.openModal('UserPasswordLostPage');
    if (result) this.fill(result.login ?? '');
  }

  async openSwitch(): Promise<void> {
    const account = await this.navigation.openModal('LoginSwitchAccountPage');
    const login = [account?.phone, account?.mail, account?.code].find((name) => name?.trim());
    if (login) this.fill(login);
  }

  private fill(username: string): void {
    this.form = { ...this.form, username, password: '' };
  }

  private async prepareTexts(): Promise<void> {
    this.auth.setTimeFormat(this.locale.shortPattern());
    await this.language.chooseAtStart().finally(() => (this.hasTexts = true));
    if (await this.storage.get('lang')) await this.rating.ask();
  }

  /** With the login remembered here, else with the one that a prepared device brings. */
  private async prefill(): Promise<void> {
    const stored = await this.memory.read();
    // Who types already is not to be disturbed.
    if (stored && !this.login_changed) this.form = stored;
    if (stored) return;
    try {
      const prepared = JSON.parse(await this.auth.readParametersLogin()) as StoredLogin;
      if (!this.login_changed) this.form = prepared;
      await this.auth.readParametersConfig();
    } catch {
      // Most devices are not prepared.
    }
  }

  private async real_login(): Promise<void> {
    // Whatever is typed while the server thinks is not what signed the user in.
    const login = { ...this.form };
    const request: LoginRequest = {
      user_email: login.username,
      user_password: login.password,
      push_id: '',
      ...(await this.device.details()),
      version_id: this.version_id,
      remember_me: login.remember_me,
      ssid: this.ssid,
    };
    let reply: LoginReply;
    try {
      reply = (await this.dialogCtrl.whileLoading(this.auth.login(request))).data;
    } catch (failure) {
      await this.dialogCtrl.stdAlert('ALERT', await this.refusal(failure), 'OK');
      return;
    }
    await this.start(reply, login);
  }

  private async refusal(failure: unknown): Promise<string> {
    if (!(failure instanceof RequestFailure)) throw failure;
    const { status, code, message, ip = '' } = failure;
    if (code === 590) return `590 ${this.dialogCtrl.text('ACCOUNT_LOCKED')}`;
    if (code === 591) return `591 ${this.dialogCtrl.text('EXTERNAL_ACCESS_UNAUTHORIZED', { ip })}`;
    const refused = status === 200 && typeof failure.body === 'object';
    if (refused && code === 500) return message;
    if (refused || code === 401) return 'LOGIN_FAILED';
    return isOffline(failure) && (await this.network.isNone().catch(() => false)) ? 'NO_NETWORK' : 'TIMEOUT';
  }

  /** Sets up the session. Only the word about a password waits for the user. */
  private async start(reply: LoginReply, login: StoredLogin): Promise<void> {
    const { user } = reply.pref;
    const need_pwd = Number(user.need_pwd);
    this.auth.endSession();
    if (this.login_changed) void this.auth.writeParameters({ ...login, password: '' });
    await this.memory.write(login).catch(console.debug);

    this.auth.token = reply.jwt;
    this.auth.setUserRights(reply.user_rights);
    this.auth.setWorkflows(reply.workflows);
    this.auth.setPreferences(reply.pref);
    this.auth.setMessageBoard(reply.message_board_content, reply.message_board_style);
    this.auth.passwordExpired = need_pwd === 2;
    this.language.override(reply.translations);

    // Before the download: screens are complete at once, and stay so when it fails.
    await this.basicCtrl.recoverBasicData();
    const [location, polling] = [CONFIG.report_location, CONFIG.poll_notifications].map((id) =>
      this.basicCtrl.config(id),
    );
    const refreshed = this.refreshBasicData(reply.last_update).catch(console.debug);
    if (Number(location) > 0) this.auth.startRecordLocation();
    if (Number(polling) === 1) this.auth.startCheckNotification();
    else void this.auth.connectNode(reply.socket);
    void this.memory.checkStoredAccount(user);
    void this.cover.update(reply.cover);

    // On a device that holds none yet, a form opened at once would lack its types and priorities.
    if (!this.basicCtrl.basic_data) {
      const longest = new Promise((resolve) => setTimeout(resolve, LONGEST_WAIT));
      await this.dialogCtrl.whileLoading(Promise.race([refreshed, longest]));
    }
    await this.navigation.setRoot('MenuMainPage', { tab: await this.storage.get<string>('last_tab') });
    if (need_pwd === 1 || need_pwd === 2) {
      await this.dialogCtrl.stdAlert('ALERT', need_pwd === 1 ? 'PASSWORD_RECENTLY_RESETTED' : 'PASSWORD_EXPIRED', 'OK');
      await this.navigation.push('UserPreferencesPasswordPage');
    }
    void refreshed.then((result) => (endsSession(result) ? undefined : this.basicCtrl.tellMissing()));
  }

  private async refreshBasicData(last_update: string): Promise<unknown> {
    const stored = await this.storage.get<string>('basic_data_update');
    const isDue = !stored || this.login_changed || last_update > stored;
    return isDue && this.basicCtrl.setBasicData();
  }
}
