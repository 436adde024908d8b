import { TestBed } from '@angular/core/testing';
import { settings } from '../../settings';
import { DeviceStorage } from '../device-storage';
import { ServerChoice, ServiceUrlProvider } from './service-url-provider';

const choice: ServerChoice = {
  server_id: '1',
  server1_http: 'https',
  server1_ip: '10.0.0.7:8443',
  server2_http: 'http',
  server2_ip: 'plant.test/',
};

describe('ServiceUrlProvider', () => {
  const storage = () => TestBed.inject(DeviceStorage);

  it('starts with the cloud, or with the stored address as it was stored', async () => {
    const fresh = TestBed.inject(ServiceUrlProvider);
    await fresh.ready;
    expect([fresh.purl, fresh.pldap, fresh.getConfigVal()]).toEqual([settings.cloud_url, '', null]);

    const stored = { ...choice, server_id: '0', serviceURL: 'https://older.test' };
    await storage().set('server_config', stored);
    const restarted = TestBed.runInInjectionContext(() => new ServiceUrlProvider());
    await restarted.ready;
    expect([restarted.purl, restarted.pldap]).toEqual(['https://older.test', undefined]);
  });

  it.each([
    ['0', settings.cloud_url],
    ['1', 'https://10.0.0.7:8443'],
    [1, 'https://10.0.0.7:8443'],
    ['2', 'http://plant.test/'],
    ['3', settings.europe_cloud_url],
    ['4', ''],
  ])('makes the address of choice %s', async (server_id, purl) => {
    const service = TestBed.inject(ServiceUrlProvider);
    await service.ready;
    service.setServiceUrl({ ...choice, server_id });
    expect(service.purl).toBe(purl);
    expect(await service.getServiceUrl()).toEqual({ ...choice, server_id, serviceURL: purl });
  });

  it('lets the next login fetch the reference data of another server', async () => {
    const service = TestBed.inject(ServiceUrlProvider);
    await service.ready;
    service.setServiceUrl(choice);
    await storage().set('basic_data_update', '2024-01-01 00:00:00');
    await storage().set('basic_data', {});
    service.setServiceUrl({ ...choice, ldap_ip: 'ldap.test' });
    expect(await storage().get('basic_data_update')).not.toBeNull();
    service.setServiceUrl({ ...choice, server_id: '2' });
    expect(await storage().get('basic_data_update')).toBeNull();
    expect(await storage().get('basic_data')).toBeNull();
  });
});
