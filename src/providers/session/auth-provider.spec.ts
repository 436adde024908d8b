import { TestBed } from '@angular/core/testing';
import { GeoLocation } from '../../platform/geo-location';
import { SystemNotifications } from '../../platform/system-notifications';
import { settings } from '../../settings';
import { FakeServer } from '../../testing/fake-server';
import { ChatsProvider } from '../chat/chats-provider';
import { AuthProvider } from './auth-provider';
import type { LoginPreferences, NodeSocket } from './login';
import { NotificationsProvider } from '../notifications-provider';
import { ServiceUrlProvider } from '../server/service-url-provider';

const place = { id: 1, code: 'C', name: 'N' };

function preferencesOf(user: Partial<LoginPreferences['user']>): LoginPreferences {
  const known = { site_id: '00052', user_id: 5, push_id: 'p5', role: 2, chat_account: '', im_key: '' };
  const person = { id: 7, code: 'E/7', name: 'Ana', user_email: '', user_phone: '', ...known, ...user };
  return { stock: place, location: place, speciality_id: 3, user: person };
}

describe('AuthProvider', () => {
  let server: FakeServer;
  let auth: AuthProvider;

  beforeEach(() => {
    server = new FakeServer();
    const geolocation = { isOn: async () => true, current: async () => ({ longitude: 10, latitude: 53 }) };
    TestBed.overrideProvider(GeoLocation, { useValue: geolocation });
    TestBed.overrideProvider(SystemNotifications, { useValue: { show: async () => undefined } });
    vi.spyOn(console, 'debug').mockReturnValue();
    auth = TestBed.inject(AuthProvider);
  });

  it('finds rights and workflows by value, the first entry first', () => {
    expect(auth.getUserRight(5)).toBe(0);
    auth.setUserRights([
      { p: '5', u: 2 },
      { p: 5, u: 1 },
    ]);
    auth.setWorkflows([{ i: '9', v: 1 }]);
    expect([auth.getUserRight(5), auth.getUserRight(55), auth.getWorkflow(9), auth.getWorkflow(1)]).toEqual([
      2, 0, 1, 0,
    ]);
  });

  it('gives a plain user nothing of the administrator before', () => {
    auth.setPreferences(preferencesOf({ is_admin: 1, role_can_be_wo_resp: 0 }));
    auth.setMessageBoard('Crane inspection', 'warning');
    expect([auth.is_admin, auth.preferences.user.role_can_be_wo_resp]).toEqual([1, 0]);
    auth.setTimeFormat('D/M/YYYY');
    auth.setWoListType('confirm');
    auth.preferences.filters.types = ['BD'];
    auth.setPreferences(preferencesOf({}));
    expect([auth.preferences.wo_list_type, auth.preferences.filters.types]).toEqual(['confirm', ['BD']]);

    auth.setPreferences(preferencesOf({ user_id: 6 }));
    expect([auth.preferences.wo_list_type, auth.preferences.filters.types]).toEqual(['all', []]);
    expect(auth.preferences.time_format).toBe('D/M/YYYY');
    auth.setMessageBoard(undefined, undefined);
    expect([auth.is_admin, auth.preferences.user.role_can_be_wo_resp]).toEqual([0, 1]);
    expect([auth.board_message, auth.board_message_style]).toEqual(['', 'info']);
  });

  it.each([
    ['YYYY-MM-DD HH:mm', 'YYYY-MM-DD HH:mm', 'YYYY-MM-DD HH:mm'],
    ['D/M/Y HH:mm', 'D/M/YYYY HH:mm', 'D/M/YYYY HH:mm'],
    ['M/D/YY H:mm', 'M/D/YY H:mm', 'M/D/YYYY H:mm'],
  ])('shows times as %s', (pattern, shown, picked) => {
    auth.setTimeFormat(pattern);
    expect([auth.preferences.time_format, auth.preferences.time_format_picker]).toEqual([shown, picked]);
  });

  const socket = { port: '7000', protocol: 'https' };
  it.each<[string, string, NodeSocket | undefined, string]>([
    ['an own server', 'http://plant.test:8080', socket, 'https://plant.test:7000'],
    ['an own server with a slash', 'http://plant.test/', socket, 'https://plant.test:7000'],
    ['a socket without a port', 'http://plant.test', { ...socket, port: '' }, settings.cloud_node_url],
    ['no socket', 'http://plant.test', undefined, settings.cloud_node_url],
    ['the European cloud', settings.europe_cloud_url, socket, settings.europe_cloud_node_url],
  ])('connects to the notification server of %s', async (_, purl, record, address) => {
    const serviceURL = TestBed.inject(ServiceUrlProvider);
    await serviceURL.ready;
    serviceURL.purl = purl;
    const connect = vi.spyOn(TestBed.inject(NotificationsProvider), 'connectLocalNode').mockResolvedValue();
    server.on('GET /', { data: { employee_push_id: 'fetched' } });
    server.on('POST /api/v1/registration', {});

    auth.setPreferences(preferencesOf({ push_id: 'null' }));
    await auth.connectNode(record);
    expect(connect).toHaveBeenCalledWith(address, 'fetched', expect.any(Function));
    expect(server.seen('POST /registration')[0].body).toMatchObject({ employee_push_id: 'fetched' });
  });

  it.each([
    ['null', 'fetched'],
    ['p5', 'p5'],
  ])('knows the user of a site that polls, with the push id "%s", as %s', async (push_id, known) => {
    server.on('GET /', { data: { items: [], employee_push_id: 'fetched' } });
    auth.setPreferences(preferencesOf({ push_id }));
    auth.startCheckNotification();
    await vi.waitFor(() => expect(TestBed.inject(ChatsProvider).my_push_id).toBe(known));
    auth.endSession();
  });

  it('reports no place and fetches no notification once the session has ended', async () => {
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
    server.on('GET /tarvo', { data: { items: [{ content: 'Hello', extra_type: 'wo', extra_id: 4 }] } });
    server.on('PUT /tarvo', {});
    server.on('DELETE /tarvo', {});
    const background = () => server.seen('PUT /geolocation').length + server.seen('GET /notifications').length;
    auth.setPreferences(preferencesOf({}));

    // Twice, as after a sign-in over an expired session: the first timers must not go on beside the new ones.
    for (const requests of [2, 4]) {
      auth.startRecordLocation();
      auth.startCheckNotification();
      await vi.waitFor(() => expect(background()).toBe(requests));
    }
    vi.advanceTimersByTime(180_000);
    await vi.waitFor(() => expect(background()).toBe(8));
    // Nor while the phone's location is off: a search would ask for it each time.
    vi.spyOn(TestBed.inject(GeoLocation), 'isOn').mockResolvedValueOnce(false);
    await auth.recordLocation();
    expect(background()).toBe(8);
    expect(server.seen('PUT /geolocation')[0].path).toContain('/E%2F7/');
    const { notifications } = TestBed.inject(NotificationsProvider);
    await vi.waitFor(() => expect(notifications).toHaveLength(5));

    await auth.logout();
    vi.advanceTimersByTime(3_600_000);
    await new Promise((resolve) => setTimeout(resolve, 20));
    expect(background()).toBe(8);
    expect(TestBed.inject(NotificationsProvider).notifications).toEqual([]);
  });

  it('keeps the counters when they cannot be fetched', async () => {
    server.on('GET /tarvo', { data: { indicators: { nb_wo: '3' } } });
    await auth.computeIndicators();
    server.on('GET /tarvo', { error: { code: 500 } });
    await auth.computeIndicators();
    expect(auth.indicators.nb_wo).toBe(3);
    auth.endSession();
    expect(auth.indicators).toMatchObject({ nb_wo: 0, timestamp: 0 });
  });

  it('renews a login silently, until the user signs out', async () => {
    server.on('POST /tarvo/mobile/api/v1/login', { data: { jwt: 'new' } });
    server.on('DELETE /tarvo', {});
    expect(await auth.refreshJWT()).toBe(false);
    await auth.login({ user_email: 'ana', user_password: 'pw', model: 'M' });
    expect(await auth.refreshJWT()).toBe(true);
    expect(auth.token).toBe('new');
    expect(server.requests[1].body).toEqual({ user_email: 'ana', user_password: 'pw', ldap_ip: '' });

    // Without an answer the login may still be good; a refused one would lock the account in the end.
    server.on('POST /tarvo/mobile/api/v1/login', () => Promise.reject(new TypeError('Failed to fetch')));
    await expect(auth.refreshJWT()).rejects.toMatchObject({ status: 0 });
    server.on('POST /tarvo/mobile/api/v1/login', { error: { code: 401 } });
    const tries = server.requests.length;
    expect([await auth.refreshJWT(), await auth.refreshJWT()]).toEqual([false, false]);
    expect(server.requests).toHaveLength(tries + 1);

    server.on('POST /tarvo/mobile/api/v1/login', { data: { jwt: 'new' } });
    await auth.login({ user_email: 'ana', user_password: 'pw' });
    await auth.logout();
    expect(await auth.refreshJWT()).toBe(false);
  });
});
