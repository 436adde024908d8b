import { inject, Injectable } from '@angular/core';
import { settings } from '../../settings';
import { DeviceStorage } from '../device-storage';

/** The stored choice of server. */
export interface ServerConfig {
  /** "0" cloud, "3" European cloud, "1" and "2" the customer's own servers; a tested server is stored as a number. */
  server_id: string | number;
  server1_http: string;
  server1_ip: string;
  server2_http: string;
  server2_ip: string;
  serviceURL: string;
  ldap_ip?: string | null;
}

export type ServerChoice = Omit<ServerConfig, 'serviceURL'>;

/** Holds the user's choice of server: its base URL, to which every path is appended, and the LDAP address. */
@Injectable({ providedIn: 'root' })
export class ServiceUrlProvider {
  private readonly storage = inject(DeviceStorage);

  purl = '';
  pldap: string | null | undefined;
  s_config: ServerConfig | null = null;

  /** Settled once the stored choice applies. */
  readonly ready = this.readStoredChoice();

  getServiceUrl(): Promise<ServerConfig | null> {
    return this.storage.get<ServerConfig>('server_config');
  }

  getConfigVal(): ServerConfig | null {
    return this.s_config;
  }

  setServiceUrl(form: ServerChoice): true {
    const { server_id, server1_http, server1_ip, server2_http, server2_ip, ldap_ip } = form;
    const serviceURL = baseUrlOf(form);
    this.s_config = { server_id, server1_http, server1_ip, server2_http, server2_ip, serviceURL, ldap_ip };
    // The reference data of one server mean nothing on another: the next login has to fetch them again.
    if (serviceURL !== this.purl) {
      void this.storage.remove('basic_data_update');
      void this.storage.remove('basic_data');
    }
    this.purl = serviceURL;
    this.pldap = ldap_ip;
    void this.storage.set('server_config', this.s_config);
    return true;
  }

  private async readStoredChoice(): Promise<void> {
    const config = await this.getServiceUrl().catch(() => null);
    if (this.purl) return;
    this.s_config = config;
    this.purl = config?.serviceURL ?? settings.cloud_url;
    this.pldap = config ? config.ldap_ip : '';
  }
}

function baseUrlOf(choice: ServerChoice): string {
  switch (String(choice.server_id)) {
    case '0':
      return settings.cloud_url;
    case '1':
      return `${choice.server1_http}://${choice.server1_ip}`;
    case '2':
      return `${choice.server2_http}://${choice.server2_ip}`;
    case '3':
      return settings.europe_cloud_url;
    default:
      return '';
  }
}
