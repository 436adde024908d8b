import { TestBed } from '@angular/core/testing';
import { FakeServer, SeenRequest } from '../../testing/fake-server';
import { codeInPath, EamServer } from './eam-server';
import { isOffline, RequestFailure } from './request-failure';
import { ServiceUrlProvider } from './service-url-provider';

const failureOf = (request: Promise<unknown>) =>
  request.then(
    () => expect.unreachable('the request should have failed'),
    (failure: RequestFailure) => failure,
  );

describe('EamServer', () => {
  let fake: FakeServer;
  let server: EamServer;

  beforeEach(() => {
    fake = new FakeServer();
    server = TestBed.inject(EamServer);
  });

  it('sends query values whole, in their order, and the token of the moment', async () => {
    fake.on('GET /list', { data: {} });
    server.token = 'first';
    await server.get('/list', { query: { p: 2, q: 'a&b #1 %+', none: undefined, empty: null } });
    server.token = 'second';
    await server.get('/list');
    expect(fake.requests[0].query).toEqual({ p: '2', q: 'a&b #1 %+', empty: '' });
    expect(fake.requests.map(({ headers }) => headers['Authorization'])).toEqual(['Bearer first', 'Bearer second']);
  });

  it.each([
    ['a refusal with status 200', Response.json({ error: { code: '404', message: 'GONE' } }), 200, 404, 'GONE'],
    [
      'a refusal with its own status',
      Response.json({ error: { code: 12, message: 'No' } }, { status: 400 }),
      400,
      12,
      'No',
    ],
    ['a bare refusal', Response.json({ code: 401 }, { status: 401 }), 401, 401, '{"code":401}'],
    ['an empty 401', new Response(null, { status: 401 }), 401, 401, 'SESSION_EXPIRED'],
    ['a web page in place of JSON', new Response('<html>'), 200, undefined, 'NO_NETWORK'],
  ])('takes %s for a failure', async (_, response, status, code, message) => {
    fake.on('PUT /record', response);
    const failure = await failureOf(server.put('/record', {}));
    expect(failure).toMatchObject({ status, code, message });
    expect(isOffline(failure)).toBe(false);
  });

  it('tells a lost connection and a time-out from an ended session', async () => {
    fake.on('GET /lost', () => Promise.reject(new TypeError('Failed to fetch')));
    fake.on('GET /slow', () => new Promise(() => undefined));
    const lost = await failureOf(server.get('/lost'));
    const late = await failureOf(server.get('/slow', { timeout: 5 }));
    const pending = failureOf(server.get('/slow'));
    await vi.waitFor(() => expect(fake.requests).toHaveLength(3));
    server.endSession();
    expect([lost, late, await pending].map(isOffline)).toEqual([true, true, false]);
    expect(late.timedOut).toBe(true);
  });

  it.each(['', 'http://', 'https:///'])('never sends anything to a base URL without a host: "%s"', async (purl) => {
    const serviceURL = TestBed.inject(ServiceUrlProvider);
    await serviceURL.ready;
    serviceURL.purl = purl;
    const failure = await failureOf(server.post('/tarvo/mobile/api/v1/login', { user_password: 'secret' }));
    expect(failure.status).toBe(0);
    expect(fake.requests).toEqual([]);
  });

  describe('with an expired login', () => {
    const refusal = (keys?: object) => ({ error: { code: 401, message: 'SESSION_EXPIRED', keys } });
    const renewLogin = vi.fn<() => Promise<unknown>>();

    beforeEach(() => {
      server.token = 'old';
      server.renewLogin = renewLogin.mockReset().mockImplementation(async () => (server.token = 'new'));
      fake.on('POST /record', ({ headers }: SeenRequest) =>
        headers['Authorization'] === 'Bearer new' ? { data: { id: 1 } } : refusal(),
      );
    });

    it('renews it once for all requests, and sends each again whole', async () => {
      fake.on('GET /file', ({ headers }: SeenRequest) =>
        headers['Authorization'] === 'Bearer new' ? new Response('%PDF') : new Response(null, { status: 401 }),
      );
      // Of the renewal itself the server may take note before the app does.
      fake.on('PUT /late', async ({ headers }: SeenRequest) => {
        if (headers['Authorization'] === 'Bearer new') return {};
        await vi.waitFor(() => expect(server.token).toBe('new'));
        return refusal({ model: 'P1' });
      });
      const form = new FormData();
      form.set('file', new Blob(['picture']));
      const requests = [server.post('/record', { name: 'Leak' }), server.post('/record', form), server.put('/late')];
      await Promise.all([...requests, server.file('/file')]);
      expect(renewLogin).toHaveBeenCalledOnce();
      expect(fake.requests).toHaveLength(8);
      const bodies = fake.seen('POST /record').map(({ body }) => body);
      expect(bodies).toEqual([{ name: 'Leak' }, form, { name: 'Leak' }, form]);
    });

    it.each<[string, object | undefined, () => Promise<unknown>, number, Partial<RequestFailure>]>([
      ['another device has taken over', { model: 'P1' }, async () => undefined, 1, { code: 401 }],
      ['the password is refused', undefined, async () => false, 1, { code: 401 }],
      ['the new one is refused, too', undefined, async () => (server.token = 'newer'), 2, { code: 401 }],
      ['there is no network', undefined, () => Promise.reject(new RequestFailure({})), 1, { status: 0 }],
    ])('tells it when %s', async (_, keys, renew, sent, failure) => {
      fake.on('POST /record', refusal(keys));
      renewLogin.mockImplementation(renew);
      expect(await failureOf(server.post('/record'))).toMatchObject(failure);
      expect(fake.requests).toHaveLength(sent);
      expect(renewLogin).toHaveBeenCalledTimes(keys ? 0 : 1);
    });

    it('sends nothing again for a session that has ended meanwhile', async () => {
      renewLogin.mockImplementation(async () => {
        server.endSession();
        server.token = 'of the next user';
      });
      expect((await failureOf(server.post('/record'))).ended).toBe(true);
      expect(fake.requests).toHaveLength(1);
    });
  });

  it('gives the bytes of a file, but not a refusal in its place', async () => {
    fake.on('GET /file', new Response('%PDF', { headers: { 'content-type': 'application/pdf' } }));
    expect((await server.file('/file')).size).toBe(4);
    fake.on('GET /file', { error: { code: 401, message: 'SESSION_EXPIRED' } });
    expect((await failureOf(server.file('/file'))).code).toBe(401);
  });
});

it('puts codes into a path as one segment', () => {
  expect(codeInPath('A/B#1')).toBe('A__--__B_----_1');
  expect(codeInPath('50% ?')).toBe('50%25%20%3F');
});
