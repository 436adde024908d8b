import { TestBed } from '@angular/core/testing';
import { EamServer } from '../../providers/server/eam-server';
import { FakeServer } from '../../testing/fake-server';
import { newRecord } from './new-record';

interface Pump {
  id: number;
  code: string;
  name: string;
  power: number | string;
}

describe('newRecord', () => {
  const register: Pump[] = [];
  let fake: FakeServer;

  beforeEach(() => {
    register.splice(0, Infinity, { id: 1, code: 'P-1', name: 'Pump', power: '5' });
    fake = new FakeServer()
      // Not every register lists its ids.
      .on('GET /pumps', () => ({ data: { items: register.map(({ id: _, ...row }) => row) } }))
      .on('GET /pumps/', ({ path }: { path: string }) => ({
        data: { item: register.find(({ code }) => path.endsWith(code)) },
      }));
  });

  function form() {
    const server = TestBed.inject(EamServer);
    const pumps = TestBed.runInInjectionContext(() =>
      newRecord<Pump>({ list: '/pumps', record: ({ code }) => `/pumps/${code}`, name: 'name', given: ['code'] }),
    );
    return (pump: Partial<Pump>) => {
      const post = async () => (await server.post<{ data: Pump }>('/pumps', pump)).data;
      return pumps.send(pump, post, ({ code }) => server.put(`/pumps/${code}`, pump));
    };
  }

  const gone = () => Promise.reject(new TypeError('Failed to fetch'));
  const arrives = ({ body }: { body: unknown }) => {
    register.push({ ...(body as Pump), id: 2, code: 'P-2' });
    return gone();
  };

  it('is there when only the answer was lost', async () => {
    fake.on('POST /pumps', arrives);
    expect(await form()({ code: '', name: 'Pump', power: 7 })).toMatchObject({ id: 2, code: 'P-2' });
  });

  it('is added once when only the answer was lost, and then takes what was changed since', async () => {
    const save = form();
    fake.on('POST /pumps', (request: { body: unknown }) => {
      fake.on('GET /pumps', gone);
      return arrives(request);
    });
    await expect(save({ code: '', name: 'Pump', power: 7 })).rejects.toThrow();
    fake.on('GET /pumps', () => ({ data: { items: register } })).on('GET /pumps/P-1', { data: { item: register[0] } });
    fake.on('GET /pumps/P-2', { data: { item: register[1] } });
    fake.on('PUT /pumps/P-2', gone);
    await expect(save({ code: '', name: 'Pump', power: 8 })).rejects.toThrow();
    // That change may have arrived: the first content is a change now, too.
    fake.on('PUT /pumps/P-2', {});
    expect(await save({ code: '', name: 'Pump', power: 7 })).toMatchObject({ code: 'P-2' });
    expect(fake.seen('PUT /pumps/P-2').map(({ body }) => body)).toMatchObject([{ power: 8 }, { power: 7 }]);
    expect(fake.seen('POST /pumps')).toHaveLength(1);
  });

  describe('of a very common name', () => {
    const PATH = '/pumps';
    beforeEach(() => {
      const others = Array.from({ length: 1000 }, (_, at) => ({
        id: 10 + at,
        code: `P-${10 + at}`,
        name: 'Pump',
        power: 7,
      }));
      register.push(...others);
      fake.on(`GET ${PATH}`, ({ query }: { query: { p: string } }) => ({
        data: { items: register.slice((Number(query.p) - 1) * 15, Number(query.p) * 15) },
      }));
      fake.on(`GET ${PATH}/`, ({ path }: { path: string }) => ({
        data: { item: register.find(({ code }) => path.endsWith(`/${code}`)) },
      }));
    });

    it.each([
      ['at the end', 'push'],
      ['at the beginning', 'unshift'],
    ] as const)('needs few answers, and is added once, also beside equal ones: %s', async (_, add) => {
      let answers = Infinity;
      fake.on(`POST ${PATH}`, ({ body }: { body: unknown }) => {
        answers = fake.seen(`GET ${PATH}`).length;
        register[add]({ ...(body as Pump), id: 2000, code: 'P-2000' });
        return gone();
      });
      expect(await form()({ code: '', name: 'Pump', power: 7 })).toMatchObject({ id: 2000 });
      expect(answers).toBeLessThan(25);
    });

    it('is sent again when it never arrived', async () => {
      const save = form();
      fake.on(`POST ${PATH}`, gone);
      await expect(save({ code: '', name: 'Pump', power: 7 })).rejects.toThrow();
      fake.on(`POST ${PATH}`, { data: { id: 2000 } });
      expect(await save({ code: '', name: 'Pump', power: 7 })).toEqual({ id: 2000 });
    });
  });

  it('is sent again when it never arrived: another record of that name is not the new one', async () => {
    const save = form();
    fake.on('POST /pumps', gone);
    await expect(save({ name: 'Pump', power: 7 })).rejects.toThrow();
    fake.on('POST /pumps', { data: { id: 2, code: 'P-2' } });
    expect(await save({ name: 'Pump', power: 7 })).toEqual({ id: 2, code: 'P-2' });
  });
});
