import { TestBed } from '@angular/core/testing';
import type { BasicData } from '../../../providers/records/basic-data';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { ServiceUrlProvider } from '../../../providers/server/service-url-provider';
import { FakeServer, SeenRequest } from '../../../testing/fake-server';
import { onPage } from '../../../testing/on-page';
import { FailureList } from './failure-list';

type Name = ConstructorParameters<typeof FailureList>[0];

const ENTRY = { id: 1, code: 'E1', name: 'Entry' };

const mechanism = (code: string) => ({
  failure_mechanism: { failure_mechanism_code: code, failure_mechanism_name: 'Group' },
  sub: [ENTRY],
});

const STORED = {
  failure_modes: [{ category: { asset_category_code: 'M', asset_category_name: 'Group' }, fm: [ENTRY] }],
  failure_causes: [{ failure_cause: { failure_cause_code: 'C', failure_cause_name: 'Group' }, sub: [ENTRY] }],
  maintenance_activities: [ENTRY],
};

describe('FailureList', () => {
  let fake: FakeServer;

  beforeEach(() => {
    fake = new FakeServer();
    TestBed.inject(ServiceUrlProvider).purl = 'http://plant.test';
  });

  async function open(name: Name, config: number, value: string, groups = 1) {
    TestBed.inject(BasicDataProvider).basic_data = {
      ...STORED,
      failure_mechanisms: Array.from({ length: groups }, (_, i) => mechanism(`M${i}`)),
      config: [{ id: config, value }],
    } as unknown as BasicData;
    const params = { asset_code: 'A/1', fm_code: 'FM', fmec_code: null, fc_code: 'FC' };
    const failures = onPage(params, () => new FailureList(name));
    await failures.open();
    return failures;
  }

  it.each<[Name, number, string, number, Record<string, string> | undefined]>([
    ['failure_modes', 16, '1', 1, { asset_code: 'A/1', by: 'class' }],
    ['failure_modes', 16, '2', 1, { asset_code: 'A/1', by: 'category' }],
    ['failure_modes', 16, '3', 1, { asset_code: 'A/1', by: 'failure_mode_category' }],
    ['failure_modes', 16, '4', 1, undefined],
    ['failure_modes', 16, '', 1, undefined],
    ['failure_mechanisms', 24, '0', 100, undefined],
    ['failure_mechanisms', 24, '0', 101, { p: '1', q: '', fm_code: '' }],
    ['failure_mechanisms', 24, '1', 1, { p: '1', q: '', fm_code: 'FM' }],
    ['failure_causes', 37, '1', 1, { p: '1', q: '', fmec_code: '' }],
    ['failure_causes', 37, '2', 1, undefined],
    ['maintenance_activities', 38, '2', 1, { p: '1', q: '', fc_code: 'FC' }],
    ['maintenance_activities', 38, 'x', 1, undefined],
  ])('%s with configuration %i "%s" and %i stored groups', async (name, config, value, groups, query) => {
    fake.on('GET /tarvo/mobile/api/v1/admin', { data: { items: [] } });
    const failures = await open(name, config, value, groups);
    expect(fake.requests.map((request) => [request.path.split('/').pop(), request.query])).toEqual(
      query ? [[name, query]] : [],
    );
    expect(failures.categories.rows).toHaveLength(query ? 0 : groups);
  });

  it('opens the first group of the server, and none of the stored ones', async () => {
    fake.on('GET /tarvo/mobile/api/v1/admin', { data: { items: STORED.failure_modes } });
    const asked = await open('failure_modes', 16, '1');
    expect(asked.isGroupShown(asked.categories.rows[0])).toBe(true);
    const stored = await open('failure_modes', 16, '');
    expect(stored.isGroupShown(stored.categories.rows[0])).toBe(false);
    stored.toggleGroup(stored.categories.rows[0]);
    expect(stored.isGroupShown(stored.categories.rows[0])).toBe(true);
  });

  it('pages through the mechanisms until the server has no more', async () => {
    fake.on('GET /tarvo/mobile/api/v1/admin', ({ query }: SeenRequest) => ({
      data: { items: Number(query['p']) < 3 ? [mechanism(`P${query['p']}`)] : [] },
    }));
    const { categories } = await open('failure_mechanisms', 24, '1');
    for (let i = 0; i < 4; i++) await categories.infiniteList();
    expect(categories.rows.map(({ heading }) => heading)).toEqual(['P1 Group', 'P2 Group']);
    expect(fake.requests.map(({ query }) => query['p'])).toEqual(['1', '2', '3']);
  });
});
