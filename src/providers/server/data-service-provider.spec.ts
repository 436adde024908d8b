import { TestBed } from '@angular/core/testing';
import { FakeServer } from '../../testing/fake-server';
import { AuthProvider } from '../session/auth-provider';
import { DataServiceProvider } from './data-service-provider';
import { DeviceStorage } from '../device-storage';
import { noPreferences } from '../session/preferences';
import { ResponseCache } from './response-cache';
import { ServiceUrlProvider } from './service-url-provider';

const HOUR = 3_600_000;

describe('DataServiceProvider', () => {
  let server: FakeServer;
  let now: number;
  const signIn = (user_id: number) => {
    const auth = TestBed.inject(AuthProvider);
    auth.preferences = { ...noPreferences(), user: { ...noPreferences().user, user_id } };
  };

  beforeEach(async () => {
    await TestBed.inject(ServiceUrlProvider).ready;
    now = Date.now();
    vi.spyOn(Date, 'now').mockImplementation(() => now);
    server = new FakeServer().on('GET /tarvo', () => ({
      data: { items: [{ name: `answer ${server.requests.length}` }] },
    }));
  });

  it.each([
    ['browseWorkOrders', 30],
    ['browseHistoryWorkOrders', 60],
    ['browseSpareParts', 86_400],
    ['browseRegisters', 604_800],
  ] as const)('answers %s from the device for %s seconds', async (browse, seconds) => {
    const service = TestBed.inject(DataServiceProvider);
    const ask = (q = '') => service[browse]<{ data: { items: { name: string }[] } }>(1, { q });
    const first = await ask();
    first.data.items[0].name = 'changed by the screen';
    now += seconds * 1000 - 1;
    expect((await ask()).data.items[0].name).toBe('answer 1');
    await ask('a&b #%');
    expect(server.requests[1].query).toEqual({ p: '1', q: 'a&b #%' });
    now += 1;
    await ask();
    expect(server.requests).toHaveLength(3);
  });

  it('asks anew after a refresh, after a refusal and for another user', async () => {
    const service = TestBed.inject(DataServiceProvider);
    await service.browseRegisters(1, {});
    await service.browseSpareParts(1, {});
    await service.clearGroup('searchRegister');
    await service.browseRegisters(1, {});
    await service.browseSpareParts(1, {});
    expect(server.requests).toHaveLength(3);

    server.on('GET /tarvo/api', { error: { code: 401, message: 'SESSION_EXPIRED' } });
    await expect(service.loadStructure({})).rejects.toMatchObject({ code: 401 });
    await expect(service.loadStructure({})).rejects.toMatchObject({ code: 401 });
    expect(server.requests).toHaveLength(5);

    signIn(2);
    await service.browseRegisters(1, {});
    expect(server.requests).toHaveLength(6);
  });

  it('does not keep a reply that was on its way when its list was dropped', async () => {
    const service = TestBed.inject(DataServiceProvider);
    const replies: ((reply: object) => void)[] = [];
    server.on('GET /tarvo', () => new Promise((resolve) => replies.push(resolve)));
    const before = service.browseRegisters(1, {});
    await vi.waitFor(() => expect(replies).toHaveLength(1));
    await service.clearGroup('searchRegister');
    replies[0]({ data: 'before' });
    expect(await before).toEqual({ data: 'before' });
    server.on('GET /tarvo', { data: 'after' });
    expect(await service.browseRegisters(1, {})).toEqual({ data: 'after' });
  });

  it('remembers over a restart, but neither for another user nor over the end of the session', async () => {
    const storage = TestBed.inject(DeviceStorage);
    const kept = async () => (await storage.keys()).filter((key) => key.startsWith('cache '));
    signIn(1);
    await TestBed.inject(DataServiceProvider).browseRegisters(1, {});
    await vi.waitFor(async () => expect(await kept()).toHaveLength(1));

    const cache = () => TestBed.runInInjectionContext(() => new ResponseCache());
    const [key] = (await kept()).map((name) => name.slice('cache '.length));
    expect(await cache().get(key, 'searchRegister', 1, async () => 'asked')).toMatchObject({ data: {} });

    signIn(2);
    await TestBed.inject(DataServiceProvider).browseRegisters(1, {});
    await vi.waitFor(async () => expect((await kept()).join()).toMatch(/^cache \S+ 2 /));
    TestBed.inject(AuthProvider).endSession();
    await vi.waitFor(async () => expect(await kept()).toEqual([]));
  });

  it('knows the downloaded work orders and drops those whose time has run out', async () => {
    const storage = TestBed.inject(DeviceStorage);
    await storage.set('wo_1', { wo: { wo_id: 1 }, expires: now - 1 });
    await storage.set('wo_2', { wo: { wo_id: 2 }, expires: now + 12 * HOUR });
    await storage.set('wo_3', { wo: { wo_id: 3 } });
    await storage.set('wo_list', {});
    const service = TestBed.inject(DataServiceProvider);
    await vi.waitFor(() => expect(service.wo_downloaded).toEqual([2, 3]));
    expect(await storage.keys()).toEqual(['wo_2', 'wo_3', 'wo_list']);
  });
});
