import { ComponentFixture, TestBed } from '@angular/core/testing';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { QrScannerProvider } from '../../../providers/qr-scanner-provider';
import { FakeServer } from '../../../testing/fake-server';
import { renderPage } from '../../../testing/render-page';
import { ModalSearchAssetPage } from './modal-search-asset.page';

const REGISTER = 'GET /tarvo/mobile/api/v1/assets/register';
const STRUCTURE = 'GET /tarvo/api/v1/assets/structures/location';

const items = (...rows: object[]) => ({ data: { items: rows } });
const asset = (id: number, code: string) => ({ id, code, name: 'Pump', pic: 0 });
const location = (id: number, code: string, depth: number, parent_id: number, lft: number, rgt: number) => ({
  id,
  code,
  name: 'Hall',
  depth,
  parent_id,
  lft,
  rgt,
});

const TREE = [
  location(1, 'PLANT', 0, 0, 1, 12),
  location(2, 'CAST', 1, 1, 2, 9),
  location(3, 'LINE', 2, 2, 3, 8),
  location(4, 'CELL', 3, 3, 4, 7),
  location(5, 'PIT', 4, 4, 5, 6),
  location(6, 'MELT', 1, 1, 10, 11),
];

describe('ModalSearchAssetPage', () => {
  let server: FakeServer;
  let fixture: ComponentFixture<ModalSearchAssetPage>;
  let page: ModalSearchAssetPage;

  const open = (params: object = {}) => {
    fixture = renderPage(ModalSearchAssetPage, params);
    page = fixture.componentInstance;
  };

  /** The rows that the user sees, by their codes. */
  const codes = () => {
    fixture.detectChanges();
    const shown = [...(fixture.nativeElement as HTMLElement).querySelectorAll('record-label b')];
    return shown.filter((code) => !code.closest('[hidden]')).map((code) => code.textContent);
  };
  const shows = (...expected: string[]) => vi.waitFor(() => expect(codes()).toEqual(expected));
  const tap = (code: string, part = 'ion-item') => {
    const rows = [...(fixture.nativeElement as HTMLElement).querySelectorAll<HTMLElement>('ion-item')];
    const row = rows.find((item) => !item.closest('[hidden]') && item.querySelector('b')?.textContent === code)!;
    (part === 'ion-item' ? row : row.querySelector<HTMLElement>(part)!).click();
  };

  beforeEach(() => {
    server = new FakeServer()
      .on(REGISTER, items(asset(11, 'PU-1')))
      .on(STRUCTURE, items(...TREE))
      .on(`${STRUCTURE}/assets/5`, ({ query }: { query: Record<string, string> }) =>
        items(...[asset(21, 'VA-1'), asset(22, 'VA-2')].filter(({ code }) => code.includes(query['q']))),
      );
  });

  it('searches with the text that it is given, in the nature of the segment', async () => {
    open({ q: 'A&B' });
    await shows('PU-1');
    page.changeSegment('5');
    await vi.waitFor(() => expect(server.seen('GET /assets/register')).toHaveLength(2));
    expect(server.seen('GET /assets/register').map(({ query }) => query)).toEqual([
      { p: '1', q: 'A&B', with_base64: 'true', asset_nature: '' },
      { p: '1', q: 'A&B', with_base64: 'true', asset_nature: '5' },
    ]);
  });

  it('opens a location by one level, and closes it with all below', async () => {
    open();
    page.changeSegment('structure');
    await shows('PLANT', 'CAST', 'LINE', 'MELT');
    tap('LINE');
    tap('MELT');
    await shows('PLANT', 'CAST', 'LINE', 'CELL', 'MELT');
    tap('CELL');
    await shows('PLANT', 'CAST', 'LINE', 'CELL', 'PIT', 'MELT');
    tap('PLANT');
    await shows('PLANT');
    tap('PLANT');
    await shows('PLANT', 'CAST', 'MELT');
    tap('CAST');
    await shows('PLANT', 'CAST', 'LINE', 'MELT');
  });

  it("finds an asset in a location's own list, and the tree again as it was", async () => {
    open();
    page.changeSegment('structure');
    await shows('PLANT', 'CAST', 'LINE', 'MELT');
    await page.structure.locations.search('p');
    codes();
    tap('LINE');
    codes();
    tap('CELL');
    codes();
    tap('PIT', 'ion-button');
    await shows('PIT', 'VA-1', 'VA-2');
    await page.structure.assets.search('VA-2');
    await shows('PIT', 'VA-2');

    const requests = server.requests.length;
    tap('PIT', 'ion-button');
    await shows('PLANT', 'CAST', 'LINE', 'CELL', 'PIT', 'MELT');
    expect(page.structure.locations.myInput).toBe('p');
    expect(server.requests).toHaveLength(requests);

    tap('PIT', 'ion-button');
    await shows('PIT', 'VA-1', 'VA-2');
    await page.structure.assets.refreshList();
    await shows('PLANT', 'CAST', 'LINE', 'MELT');

    tap('MELT', 'ion-button');
    tap('MELT');
    await shows('MELT');
  });

  it('drops the late answers of a segment or a location that the user has left', async () => {
    let answer = () => undefined as void;
    const late = new Promise<void>((resolve) => (answer = resolve));
    const alert = vi.spyOn(TestBed.inject(DialogProvider), 'handle_error');
    server
      .on(REGISTER, () => late.then(() => items(asset(11, 'PU-1'))))
      .on(`${STRUCTURE}/assets/5`, () => late.then(() => ({ error: { code: 500, message: 'Too late' } })));
    open();
    await vi.waitFor(() => expect(server.requests).toHaveLength(1));
    page.changeSegment('structure');
    await shows('PLANT', 'CAST', 'LINE', 'MELT');
    void page.structure.getAssetStructure(page.structure.locations.rows[4]);
    await vi.waitFor(() => expect(server.seen('GET /assets/5')).toHaveLength(1));
    page.structure.restoreStructure();

    answer();
    await new Promise((resolve) => setTimeout(resolve, 20));
    expect(codes()).toEqual(['PLANT', 'CAST', 'LINE', 'MELT']);
    expect(page.assets.rows).toEqual([]);
    expect(alert).not.toHaveBeenCalled();
  });

  it.each([
    ['an unknown resource', new Response(null, { status: 404 }), 'METHOD_NOT_ALLOWED', 0],
    ['a refusal', { error: { code: 403, message: 'Not yours' } }, 'Not yours', 0],
    ['an expired login', new Response(null, { status: 401 }), 'SESSION_EXPIRED', 1],
  ])('tells of %s in place of the tree', async (_, answer, reason, alerts) => {
    const alert = vi.spyOn(TestBed.inject(DialogProvider), 'errorAlert').mockReturnValue();
    server.on(STRUCTURE, answer);
    open();
    page.changeSegment('structure');
    await vi.waitFor(() => expect(page.structure.locations.failure).toBe(reason));
    expect(alert).toHaveBeenCalledTimes(alerts);
  });

  it('searches for a scanned label, and gives what is tapped', async () => {
    vi.spyOn(TestBed.inject(QrScannerProvider), 'scanText').mockResolvedValue('https://plant.example/?eq_code=PU-1 ');
    const close = vi.spyOn(TestBed.inject(Navigation), 'closePage').mockResolvedValue();
    open();
    await shows('PU-1');
    await page.scanQRcode();
    expect(server.seen('GET /assets/register').at(-1)?.query['q']).toBe('PU-1');
    await shows('PU-1');
    tap('PU-1');
    expect(close).toHaveBeenCalledWith(page, { id: 11, code: 'PU-1', name: 'Pump' });
  });
});
