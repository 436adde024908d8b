import { Component, inject } from '@angular/core';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Draft } from '../../../providers/draft';
import { EamServer, MOBILE } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import type { Direction } from '../../../providers/navigation/open-page';
import { ownCode, RequestFailure } from '../../../providers/server/request-failure';
import { ServerChoice, ServiceUrlProvider } from '../../../providers/server/service-url-provider';
import { settings } from '../../../settings';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ConfigurationPage: Opening;
  }
}

type OwnServer = 1 | 2;

/** Chooses the server that the app talks to, and tests those on the customer's own network. */
@Component({
  selector: 'page-configuration',
  imports: [SCREEN_PARTS, IonRadio, IonRadioGroup, IonToggle],
  templateUrl: './configuration.page.html',
})
export class ConfigurationPage {
  private readonly serviceURL = inject(ServiceUrlProvider);
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);

  readonly cloudHost = new URL(settings.cloud_url).host;
  readonly europeCloudHost = new URL(settings.europe_cloud_url).host;
  readonly ownServers: OwnServer[] = [1, 2];
  readonly testing = new Action();

  readonly form = new Draft<ServerChoice>({
    server_id: '',
    server1_http: 'http',
    server1_ip: '',
    server2_http: 'http',
    server2_ip: '',
    ldap_ip: '',
  });
  /** The address of each own server as last stored or tested with success. */
  private readonly good: Record<OwnServer, string> = { 1: 'http://', 2: 'http://' };

  constructor() {
    void this.readStoredChoice();
  }

  changeLanguage(): void {
    void this.navigation.openModal('ModalLanguagesPage');
  }

  address(server: OwnServer): string {
    const { value } = this.form;
    return `${value[`server${server}_http`]}://${value[`server${server}_ip`]}`;
  }

  toggleHttp(server: OwnServer, secure: boolean): void {
    this.form.value[`server${server}_http`] = secure ? 'https' : 'http';
  }

  colorTestButton(server: OwnServer): string {
    return this.address(server) === this.good[server] ? 'primary' : 'danger';
  }

  colorButton(): string {
    return this.form.changed ? 'danger' : 'primary';
  }

  async test(server: OwnServer): Promise<void> {
    const address = this.address(server);
    const isGood = await this.testing.run(() => this.answers(address), 'LOADING');
    if (!isGood) {
      await this.dialogCtrl.stdAlert('ERROR', 'TIMEOUT', 'CLOSE');
      return;
    }
    this.good[server] = address;
    this.form.value.server_id = String(server);
    await this.dialogCtrl.stdAlert('SUCCESSFUL', 'CONFIGURED_SUCCESSFULLY', 'CLOSE');
    await this.onSubmit();
  }

  async onSubmit(): Promise<void> {
    const { value } = this.form;
    this.serviceURL.setServiceUrl(value);
    this.form.load(value);
    await this.navigation.closePage(this);
  }

  canLeave(direction: Direction): boolean | Promise<boolean> {
    return this.dialogCtrl.mayLeave(direction, this.form.changed);
  }

  /** Any answer of an EAM server will do, also its refusal of a request without a login. */
  private async answers(address: string): Promise<boolean> {
    try {
      const query = { p: 1, q: '' };
      await this.server.get(`${MOBILE}/engineering/mp`, {
        baseUrl: address,
        query,
        authorized: false,
        timeout: 10_000,
      });
      return true;
    } catch (failure) {
      if (!(failure instanceof RequestFailure)) throw failure;
      const { status, body } = failure;
      // A proxy that asks for a login answers 401 too, but not in the server's words.
      return typeof body === 'object' && (status === 200 || ownCode(body) === 401);
    }
  }

  private async readStoredChoice(): Promise<void> {
    const stored = await this.serviceURL.getServiceUrl();
    if (!stored) {
      this.form.load({ ...this.form.value, server_id: '0' });
      return;
    }
    const { server_id, server1_http, server1_ip, server2_http, server2_ip, ldap_ip } = stored;
    this.form.load({
      server_id: String(server_id),
      server1_http,
      server1_ip,
      server2_http,
      server2_ip,
      ldap_ip: ldap_ip ?? '',
    });
    this.good[1] = this.address(1);
    this.good[2] = this.address(2);
  }
}
