import { inject, Injectable } from '@angular/core';
import { GeoLocation } from '../../platform/geo-location';
import { DeviceInfo } from '../../platform/device-info';
import { SharedFolder } from '../../platform/shared-folder';
import { settings } from '../../settings';
import { APP_VERSION } from '../records/basic-data-provider';
import { ChatsProvider } from '../chat/chats-provider';
import { API, Data, EamServer, MOBILE } from '../server/eam-server';
import type {
  LoginPreferences,
  LoginReply,
  LoginRequest,
  NodeSocket,
  StoredLogin,
  UserRight,
  UserWorkflow,
} from './login';
import { NodeServer } from '../server/node-server';
import { NotificationsProvider } from '../notifications-provider';
import { Indicators, noIndicators, noPreferences, Preferences } from './preferences';
import { PushTokenProvider } from './push-token-provider';
import { RequestFailure } from '../server/request-failure';
import { sameValue } from '../same-value';
import { datePattern, formatTime, serverTime } from '../server/server-time';
import { ServerConfig, ServiceUrlProvider } from '../server/service-url-provider';
import { SessionEnd } from './session-end';

const LOCATION_PERIOD = 180_000;
const POLL_PERIOD = 60_000;

/** All notifications that are fetched carry it, so that each takes the place of the last in the phone's tray. */
const POLLED = 123;

/** Who is signed in: token, rights, workflows, preferences, counters, and what runs while they are. */
@Injectable({ providedIn: 'root' })
export class AuthProvider {
  private readonly server = inject(EamServer);
  private readonly serviceURL = inject(ServiceUrlProvider);
  private readonly chats = inject(ChatsProvider);
  private readonly notifications = inject(NotificationsProvider);
  private readonly node = inject(NodeServer);
  private readonly geolocation = inject(GeoLocation);
  private readonly push = inject(PushTokenProvider);
  private readonly device = inject(DeviceInfo);
  private readonly folder = inject(SharedFolder);
  private readonly sessionEnd = inject(SessionEnd);

  /** True while the user must change an expired password. */
  passwordExpired = false;
  is_admin = 0;
  user_rights: UserRight[] = [];
  workflows: UserWorkflow[] = [];
  preferences = noPreferences();
  board_message = '';
  board_message_style = 'info';
  indicators = noIndicators();
  display_survey = false;
  node_url = '';
  /** Of the last login, for a silent one; never stored. */
  currentUser?: Pick<LoginRequest, 'user_email' | 'user_password'>;

  private geo_subscription?: ReturnType<typeof setInterval>;
  private push_subscription?: ReturnType<typeof setInterval>;

  constructor() {
    this.server.renewLogin = () => this.refreshJWT();
    this.sessionEnd.add(() => {
      clearInterval(this.geo_subscription);
      clearInterval(this.push_subscription);
      this.geo_subscription = undefined;
      this.server.endSession();
      this.indicators = noIndicators();
      this.node_url = '';
    });
  }

  get token(): string {
    return this.server.token;
  }

  set token(jwt: string) {
    this.server.token = jwt;
  }

  async login(form: LoginRequest): Promise<Data<LoginReply>> {
    this.currentUser = { user_email: form.user_email, user_password: form.user_password };
    const body = { ...form, ldap_ip: this.serviceURL.pldap || '' };
    const options = { authorized: false, timeout: 10_000 };
    const reply = await this.server.post<Data<LoginReply>>(`${MOBILE}/login`, body, options);
    // Something else answers at that address.
    if (!reply.data?.jwt) throw new RequestFailure({ status: 200 });
    return reply;
  }

  /**
   * Renews an expired token without the user; false when the server doesn't take the login any more. Fails when the
   * server gives no answer to that.
   */
  async refreshJWT(): Promise<boolean> {
    if (!this.currentUser) return false;
    try {
      this.token = (await this.login(this.currentUser)).data.jwt;
      return true;
    } catch (failure) {
      const isRefused = failure instanceof RequestFailure && (failure.code === 401 || typeof failure.body === 'object');
      if (!isRefused) throw failure;
      // The same password again and again would lock the account.
      this.currentUser = undefined;
      return false;
    }
  }

  /** Whether the server takes another password than the one of the last login; if so, it holds from now on. */
  async isPassword(user_password: string): Promise<boolean> {
    const { currentUser } = this;
    if (!currentUser) return false;
    let isTaken = false;
    try {
      this.currentUser = { ...currentUser, user_password };
      return (isTaken = await this.refreshJWT());
    } finally {
      if (!isTaken) this.currentUser = currentUser;
    }
  }

  /** The user has a new password: it isn't expired, and the next silent login needs it. */
  passwordChanged(user_password: string): void {
    this.passwordExpired = false;
    if (this.currentUser) this.currentUser = { ...this.currentUser, user_password };
  }

  /** Ends the session here at once; the promise tells whether the server knows. */
  async logout(): Promise<void> {
    this.endSession();
    this.currentUser = undefined;
    try {
      await this.server.delete(`${MOBILE}/login`, { timeout: 10_000 });
    } catch (failure) {
      // Whatever a successful answer holds, the server has heard it.
      if (!(failure instanceof RequestFailure && failure.status === 200)) throw failure;
    }
  }

  /** Stops all that runs for the user and forgets what it gathered. Has to run before another login applies. */
  endSession(): void {
    this.sessionEnd.run();
  }

  setUserRights(rights: UserRight[]): void {
    this.user_rights = rights;
  }

  setWorkflows(workflows: UserWorkflow[]): void {
    this.workflows = workflows;
  }

  /** The level of a user right; 0 without it. */
  getUserRight(number: number): number {
    return Number(this.user_rights.find(({ p }) => sameValue(p, number))?.u ?? 0);
  }

  /** The value of a workflow; 0 when the user takes no part in it. */
  getWorkflow(number: number): number {
    return Number(this.workflows.find(({ i }) => sameValue(i, number))?.v ?? 0);
  }

  setPreferences({ stock, location, speciality_id, user }: LoginPreferences): void {
    const { time_format, time_format_picker } = this.preferences;
    const isSameUser = user.user_id === this.preferences.user.user_id;
    this.is_admin = user.is_admin ?? 0;
    this.preferences = {
      // How one user has narrowed the lists is not for the next one.
      ...(isSameUser ? this.preferences : { ...noPreferences(), time_format, time_format_picker }),
      stock: { id: stock.id, code: stock.code, name: stock.name },
      location: { id: location.id, code: location.code, name: location.name },
      speciality: { id: speciality_id },
      user: {
        site_id: user.site_id,
        user_id: user.user_id,
        push_id: user.push_id,
        id: user.id,
        code: user.code,
        name: user.name,
        role: user.role,
        is_admin: 0,
        chat_account: user.chat_account,
        im_key: user.im_key,
        role_can_be_wo_resp: user.role_can_be_wo_resp ?? 1,
      },
    };
  }

  getPreferences(): Preferences {
    return this.preferences;
  }

  setMessageBoard(text = '', style = 'info'): void {
    this.board_message = text;
    this.board_message_style = style;
  }

  /** Takes the device's date pattern. Where it shows two digits of the year, pickers show four. */
  setTimeFormat(pattern: string): void {
    const digits = pattern.split('Y').length - 1;
    this.preferences.time_format = digits === 1 ? pattern.replace('Y', 'YYYY') : pattern;
    this.preferences.time_format_picker = digits === 2 ? pattern.replace('YY', 'YYYY') : this.preferences.time_format;
  }

  /** A time of the server as the user reads it. */
  convertTime(time: string | number | null | undefined): string {
    return formatTime(time, this.preferences.time_format);
  }

  /** The day alone. */
  convertDate(date: string | number | null | undefined): string {
    return formatTime(date, datePattern(this.preferences.time_format));
  }

  setWoListType(type: string): void {
    this.preferences.wo_list_type = type;
  }

  startRecordLocation(): void {
    clearInterval(this.geo_subscription);
    this.geo_subscription = setInterval(() => void this.recordLocation(), LOCATION_PERIOD);
    void this.recordLocation();
  }

  startCheckNotification(): void {
    void inBackground(async () => this.chats.identify(await this.findPushId()));
    clearInterval(this.push_subscription);
    this.push_subscription = setInterval(() => void this.CheckNotification(), POLL_PERIOD);
    void this.CheckNotification();
  }

  /** Fetches the notifications that the server holds for the user; it gives each once. */
  CheckNotification(): Promise<void> {
    return inBackground(async () => {
      type Polled = { content: string; extra_type: string; extra_id: string | number };
      const { data } = await this.server.get<Data<{ items: Polled[] }>>(`${this.employeePath}/notifications/`);
      for (const { content, extra_type, extra_id } of data.items) {
        const item = { read: false, time: serverTime(), alert: content, type: extra_type, id: extra_id };
        this.notifications.add({ ...item, identifier: POLLED });
      }
    });
  }

  recordLocation(): Promise<void> {
    return inBackground(async () => {
      if (!(await this.geolocation.isOn())) return;
      const { longitude, latitude } = await this.geolocation.current();
      // The position may take longer than the session.
      if (this.geo_subscription === undefined) return;
      await this.server.put(`${this.employeePath}/geolocation`, { longitude, latitude });
    });
  }

  /** Fetches the counters when they are older than `age` seconds. */
  async refreshIndicators(age: number): Promise<void> {
    if (this.indicators.timestamp < Date.now() / 1000 - age) await this.computeIndicators();
  }

  computeIndicators(): Promise<void> {
    return inBackground(async () => {
      const { data } = await this.server.get<Data<{ indicators: Indicators }>>(`${this.employeePath}/indicators/`);
      // The server may send the numbers as text.
      const counts = Object.entries(data.indicators).map(([name, count]) => [name, Number(count)]);
      this.indicators = { ...noIndicators(), ...Object.fromEntries(counts), timestamp: Date.now() / 1000 };
    });
  }

  /** Leaves the login, without its password, and the choice of server on the device for a fresh install. */
  writeParameters(login: StoredLogin): Promise<void> {
    return inBackground(async () => {
      await this.folder.write('login.txt', JSON.stringify(login));
      await this.folder.write('server_config.txt', JSON.stringify(this.serviceURL.getConfigVal()));
    });
  }

  readParametersLogin(): Promise<string> {
    return this.folder.read('login.txt');
  }

  readParametersConfig(): Promise<void> {
    return inBackground(async () => {
      const config = JSON.parse(await this.folder.read('server_config.txt')) as ServerConfig | null;
      if (config) this.serviceURL.setServiceUrl(config);
    });
  }

  /** Connects the user to the notification server that belongs to the chosen EAM server. */
  connectNode(socket?: NodeSocket): Promise<void> {
    this.node_url = this.nodeAddress(socket);
    return inBackground(async () => {
      const push_id = await this.findPushId();
      if (!push_id) return;
      void this.notifications.connectLocalNode(this.node_url, push_id, () => this.token);
      await this.registerDevice();
    });
  }

  /** By which the user's own messages are known; some logins don't tell it. */
  private async findPushId(): Promise<string> {
    const { user } = this.preferences;
    if (!user.push_id || ['null', 'undefined'].includes(user.push_id)) {
      const path = `${API}/collaboration/employee_push_id`;
      const { data } = await this.server.get<Data<{ employee_push_id?: string }>>(path, { timeout: 10_000 });
      user.push_id = data.employee_push_id ?? '';
    }
    return user.push_id;
  }

  /** Registers the device for push, always on a cloud node server. */
  async registerDevice(): Promise<void> {
    const employee_push_id = this.preferences.user.push_id;
    await this.push.getToken();
    const { manufacturer } = await this.device.details();
    const isEurope = this.serviceURL.purl === settings.europe_cloud_url;
    await this.node.post(isEurope ? settings.europe_cloud_node_url : settings.cloud_node_url, 'registration', {
      employee_push_id,
      push_provider: this.push.push_provider,
      mobile_version: APP_VERSION,
      device_manufacturer: manufacturer,
      device_token: this.push.device_token,
    });
  }

  private get employeePath(): string {
    return `${MOBILE}/admin/employees/${encodeURIComponent(this.preferences.user.code)}`;
  }

  private nodeAddress(socket?: NodeSocket): string {
    const { purl } = this.serviceURL;
    if (purl === settings.europe_cloud_url) return settings.europe_cloud_node_url;
    if (!socket?.port || !socket.protocol || this.preferences.user.user_id === -1) return settings.cloud_node_url;
    return `${socket.protocol}://${new URL(purl).hostname}:${socket.port}`;
  }
}

/** The frame's own calls fail without a word: the user hasn't asked for them. */
async function inBackground(work: () => Promise<void>): Promise<void> {
  try {
    await work();
  } catch (failure) {
    console.debug('In the background:', failure);
  }
}
