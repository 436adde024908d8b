import { TestBed } from '@angular/core/testing';
import { DataServiceProvider } from '../../../providers/server/data-service-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { QrScannerProvider } from '../../../providers/qr-scanner-provider';
import { FakeServer } from '../../../testing/fake-server';
import { onPage } from '../../../testing/on-page';
import type { AssetHandBack } from '../asset';
import { AssetRegisterListPage } from './asset-register-list.page';

const REGISTER = 'GET /tarvo/mobile/api/v1/assets/register';
const TREE = 'GET /tarvo/api/v1/assets/structure_lazy';

const node = (id: number, level: number, lft: number, rgt: number) => ({
  ...{ id, code: `L${id}`, name: '', level, lft, rgt },
  has_children: rgt - lft > 1 ? 1 : 0,
});
const items = (rows: unknown[]) => ({ data: { items: rows } });
const assets = (from: number, count: number) =>
  items(Array.from({ length: count }, (_, at) => ({ id: from + at, code: `A${from + at}`, name: 'Pump' })));

describe('AssetRegisterListPage', () => {
  let fake: FakeServer;
  let page: AssetRegisterListPage;

  beforeEach(async () => {
    fake = new FakeServer().on(REGISTER, assets(1, 15));
    page = onPage({}, () => new AssetRegisterListPage());
    await vi.waitFor(() => expect(page.assets.rows).toHaveLength(15));
  });

  it('opens a scanned asset and goes on with the list as it was searched', async () => {
    const push = vi.spyOn(TestBed.inject(Navigation), 'push').mockResolvedValue();
    const scanText = vi.spyOn(TestBed.inject(QrScannerProvider), 'scanText').mockResolvedValue(undefined);
    await page.scanQRcode();
    expect(push).not.toHaveBeenCalled();

    scanText.mockResolvedValue('https://x.example/?a=1&eq_code=TP-210 ');
    await page.scanQRcode();
    expect(push).toHaveBeenCalledWith('AssetRegisterPage', { asset_code: 'TP-210' });
    expect(page.assets.myInput).toBe('TP-210');
    await page.assets.infiniteList();
    expect(fake.requests.map(({ query }) => [query['p'], query['q']])).toEqual([
      ['1', ''],
      ['2', ''],
    ]);
  });

  it('shows a new asset and a new name on the way back', async () => {
    const takeHandBack = vi.spyOn(TestBed.inject(Navigation), 'takeHandBack');
    const back: AssetHandBack = { kind: 'asset', id: '2', name: 'Fan', base64: 'data:,' };
    takeHandBack.mockReturnValue(back);
    page.ionViewWillEnter();
    expect(page.assets.rows.map(({ name }) => name).slice(0, 3)).toEqual(['Pump', 'Fan', 'Pump']);
    expect(page.assets.rows[1]).toMatchObject({ pic: 1, base64: 'data:,' });
    expect(fake.requests).toHaveLength(1);

    await TestBed.inject(DataServiceProvider).clearGroup('searchRegister');
    takeHandBack.mockReturnValue({ ...back, id: 99, isNew: true } as AssetHandBack);
    fake.on(REGISTER, assets(99, 1));
    page.ionViewWillEnter();
    await vi.waitFor(() => expect(page.assets.rows.map(({ id }) => id)).toEqual([99]));
  });

  it('puts each branch under its own location, also when two come at once', async () => {
    const answers = new Map<string, (reply: unknown) => void>();
    fake.on(
      TREE,
      ({ path }: { path: string }) => new Promise((resolve) => answers.set(path.split('/').pop()!, resolve)),
    );
    fake.on(`${TREE}/0`, items([node(1, 1, 1, 12), node(2, 2, 2, 5), node(3, 2, 6, 9), node(4, 2, 10, 11)]));
    page.changeSegment('structure');
    const { locations } = page.structure;
    await vi.waitFor(() => expect(locations.rows).toHaveLength(4));
    const [top, first, second] = locations.rows;
    const opening = [first, second, second].map((row) => page.structure.openLocation(row!));
    await vi.waitFor(() => expect(answers.size).toBe(2));
    answers.get('2')!(items([node(5, 3, 3, 4)]));
    await opening[0];
    answers.get('3')!(items([node(6, 3, 7, 8)]));
    await Promise.all(opening);
    const shown = () => locations.rows.filter((row) => row.shown).map(({ id }) => id);
    expect(shown()).toEqual([1, 2, 5, 3, 6, 4]);

    await page.structure.openLocation(first!);
    expect(shown()).toEqual([1, 2, 3, 6, 4]);
    await page.structure.openLocation(top!);
    expect(shown()).toEqual([1]);
    expect(fake.seen('GET structure_lazy')).toHaveLength(3);
  });

  it('lists the assets of a location in its own pages, and asks again for one that failed', async () => {
    const pages: Record<string, unknown> = { 1: assets(1, 100), 3: assets(201, 50) };
    fake.on(`${TREE}/0`, items([node(1, 1, 1, 4), node(2, 2, 2, 3)]));
    fake.on(`${TREE}/2/assets`, ({ query }: { query: Record<string, string> }) => {
      const reply = pages[query['p']!];
      if (!reply) throw new TypeError('Failed to fetch');
      return reply;
    });
    page.changeSegment('structure');
    const { structure } = page;
    await vi.waitFor(() => expect(structure.locations.rows).toHaveLength(2));
    await structure.getAssetStructure(structure.locations.rows[1]!);
    await structure.assets.infiniteList();
    expect(structure.assets.rows).toHaveLength(100);
    pages[2] = assets(101, 100);
    await structure.assets.infiniteList();
    await structure.assets.infiniteList();
    expect([structure.assets.rows.length, structure.assets.haveMore]).toEqual([250, false]);
    expect(
      fake
        .seen('GET /assets')
        .filter(({ query }) => 'with_base64' in query && query['with_base64'] === '')
        .map(({ query }) => query['p']),
    ).toEqual(['1', '2', '2', '3']);
  });
});
