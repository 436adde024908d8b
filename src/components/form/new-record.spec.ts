import { TestBed } from '@angular/core/testing';
import { EamServer } from '../../providers/eam-server';
import { FakeServer } from '../../testing/fake-server';
import { NewRecord } from './new-record';

interface Pump {
  id: number;
  code: string;
  name: string;
  power: number | string;
}

describe('NewRecord', () => {
  const register: Pump[] = [];
  let fake: FakeServer;

  beforeEach(() => {
    register.splice(0, Infinity, { id: 1, code: 'P-1', name: 'Pump', power: '5' });
    fake = new FakeServer()
      .on('GET /pumps', () => ({ data: { items: register } }))
      .on('GET /pumps/', ({ path }: { path: string }) => ({
        data: { item: register.find(({ code }) => path.endsWith(code)) },
      }));
  });

  function form() {
    const server = TestBed.inject(EamServer);
    const pumps = TestBed.runInInjectionContext(
      () =>
        new NewRecord<Pump>({ list: '/pumps', record: ({ code }) => `/pumps/${code}`, name: 'name', given: ['code'] }),
    );
    return (pump: Partial<Pump>) =>
      pumps.save(pump, async () => (await server.post<{ data: Pump }>('/pumps', pump)).data);
  }

  const arrives = ({ body }: { body: unknown }) => {
    register.push({ ...(body as Pump), id: 2, code: 'P-2' });
    fake.on('GET /pumps', () => Promise.reject(new TypeError('Failed to fetch')));
    return Promise.reject(new TypeError('Failed to fetch'));
  };

  it('is added once when only the answer was lost, and then takes what was changed since', async () => {
    const save = form();
    fake.on('POST /pumps', arrives);
    await expect(save({ code: '', name: 'Pump', power: 7 })).rejects.toThrow();
    fake.on('GET /pumps', () => ({ data: { items: register } })).on('GET /pumps/P-1', { data: { item: register[0] } });
    fake.on('GET /pumps/P-2', { data: { item: register[1] } });
    const { stored, isOutdated } = await save({ code: '', name: 'Pump', power: 8 });
    expect([stored.code, isOutdated]).toEqual(['P-2', true]);
    // The change was refused, and is sent once more.
    expect(await save({ code: '', name: 'Pump', power: 9 })).toEqual({ stored, isOutdated });
    expect(fake.seen('POST /pumps')).toHaveLength(1);
  });

  it('is sent again when it never arrived: another record of that name is not the new one', async () => {
    const save = form();
    fake.on('POST /pumps', () => Promise.reject(new TypeError('Failed to fetch')));
    await expect(save({ name: 'Pump', power: 7 })).rejects.toThrow();
    fake.on('POST /pumps', { data: { id: 2, code: 'P-2' } });
    expect(await save({ name: 'Pump', power: 7 })).toEqual({ stored: { id: 2, code: 'P-2' }, isOutdated: false });
  });
});
