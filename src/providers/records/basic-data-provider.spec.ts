import { TestBed } from '@angular/core/testing';
import { FakeServer } from '../../testing/fake-server';
import { BasicDataProvider } from './basic-data-provider';

const data = {
  last_update: '2024-03-05 14:07:09',
  config: [
    { id: 29, value: '0' },
    { id: '5', value: 1 },
    { id: 29, value: '1' },
  ],
  freefields: [{ module: 'sp_list', name: 'b' }, { module: 'wo' }, { module: 'sp_list', name: 'a' }],
};

describe('BasicDataProvider', () => {
  it('answers from what it has downloaded, also after a restart and a failed download', async () => {
    const server = new FakeServer().on('GET /tarvo/mobile/api/v1/admin/basic_data', { data });
    const first = TestBed.inject(BasicDataProvider);
    expect([first.config(29), first.getFreefields('wo')]).toEqual(['', []]);
    expect(await first.setBasicData()).toBe(true);

    server.on('GET /tarvo', { error: { code: 500, message: 'No' } });
    expect(await first.setBasicData()).toMatchObject({ code: 500 });

    const restarted = TestBed.runInInjectionContext(() => new BasicDataProvider());
    expect(restarted.getFreefields('sp_list')).toEqual([]);
    await restarted.recoverBasicData();
    for (const provider of [first, restarted]) {
      expect([provider.config(29), provider.config(5), provider.config(9)]).toEqual(['1', '1', '']);
    }
    expect(restarted.getFreefields('sp_list').map(({ name }) => name)).toEqual(['b', 'a']);
  });
});
