import { TestBed } from '@angular/core/testing';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { QrScannerProvider } from '../../../providers/qr-scanner-provider';
import { FakeServer } from '../../../testing/fake-server';
import { renderPage, tap } from '../../../testing/render-page';
import { AssetUsedInPage } from './asset-used-in.page';

const MOULD = '/tarvo/api/v1/assets/moulds/F__--__1';
const used_in = {
  used_in_id: 4,
  used_in_asset_id: 7,
  to_asset_code: 'DC-1',
  to_asset_name: 'Caster',
  use_remarks: null,
  use_start_time: '2026-07-15 10:00:00',
  use_end_time: null,
  use_quantity: null,
  /** A member that the app doesn't know. */
  shift: 'B',
};

describe('AssetUsedInPage', () => {
  let fake: FakeServer;

  beforeEach(() => {
    vi.stubEnv('TZ', 'America/New_York');
    fake = new FakeServer();
    vi.spyOn(TestBed.inject(DialogProvider), 'errorAlert').mockReturnValue();
    vi.spyOn(TestBed.inject(DialogProvider), 'presentToast').mockResolvedValue();
  });
  afterEach(() => vi.unstubAllEnvs());

  function open(params: object) {
    const close = vi.spyOn(TestBed.inject(Navigation), 'closePage').mockResolvedValue();
    const fixture = renderPage(AssetUsedInPage, { asset_code: 'F/1', ...params });
    return { fixture, page: fixture.componentInstance, close };
  }

  it.each(['edit', 'end'])('keeps the clock of a summer day in winter and in another zone: %s', async (action) => {
    vi.useFakeTimers({ now: new Date('2026-12-10T15:00:00-05:00'), toFake: ['Date'] });
    let current: object | null = used_in;
    fake
      .on(`GET ${MOULD}`, () => ({ data: { used_in: current } }))
      .on(`PUT ${MOULD}/used_in/4`, () => {
        current = action === 'end' ? null : { ...used_in, use_remarks: 'x' };
        // Its answer is lost.
        throw new TypeError('Failed to fetch');
      });
    const { page, close } = open({ action, used_in });
    await page.saveItem();
    expect(fake.seen('PUT used_in')[0].body).toEqual({
      ...used_in,
      action,
      use_start_time: '2026-07-15T10:00:00.000',
      use_end_time: action === 'end' ? '2026-12-10T15:00:00.000' : null,
    });
    expect(close).toHaveBeenCalled();
    expect(used_in.use_start_time).toBe('2026-07-15 10:00:00');
  });

  it('stays open for what is typed while it is saved, and saves that next', async () => {
    let current = { ...used_in, use_quantity: 18 };
    const { page, close } = open({ action: 'edit', used_in: current });
    fake
      .on(`GET ${MOULD}`, () => ({ data: { used_in: current } }))
      .on(`PUT ${MOULD}/used_in/4`, ({ body }: { body: typeof current }) => {
        current = { ...used_in, use_quantity: body.use_quantity };
        page.use.value.use_quantity = 1840;
        return {};
      });
    page.use.value.use_quantity = 184;
    await page.saveItem();
    expect([current.use_quantity, page.use.value.use_quantity, close.mock.calls.length]).toEqual([184, 1840, 0]);
    await page.saveItem();
    expect([current.use_quantity, close.mock.calls.length]).toEqual([1840, 1]);
  });

  it('never books a machine that was chosen before under the code of a scanned one', async () => {
    const { fixture, page } = open({ action: 'start' });
    fixture.autoDetectChanges();
    page.setAsset({ id: 7, code: 'DC-1', name: 'Caster' });
    const scan = vi.spyOn(TestBed.inject(QrScannerProvider), 'scanText').mockResolvedValue(undefined);
    const scanLabel = async () => {
      tap(fixture, '', 'asset-row ion-button');
      await vi.waitFor(() => expect(scan).toHaveResolved());
      await new Promise((resolve) => setTimeout(resolve));
    };
    await scanLabel();
    expect(page.use.value).toMatchObject({ used_in_asset_id: 7, to_asset_code: 'DC-1' });

    scan.mockResolvedValue('https://x.example/?eq_code=DC-9');
    await scanLabel();
    expect(page.use.value).toMatchObject({ used_in_asset_id: null, to_asset_code: 'DC-9', to_asset_name: '' });

    fake.on('GET /tarvo/api/v1/assets/register/DC-2', { data: { item: { asset_id: 8, asset_name: 'Press' } } });
    scan.mockResolvedValue('DC-2*3');
    await scanLabel();
    await vi.waitFor(() => expect(page.use.value).toMatchObject({ used_in_asset_id: 8, to_asset_name: 'Press' }));
  });

  it('starts one use, stays open on a refusal, and corrects the use whose answer was lost', async () => {
    const { page, close } = open({ action: 'start', used_in: undefined });
    page.setAsset({ id: 7, code: 'DC-1', name: 'Caster' });
    fake
      .on(`GET ${MOULD}`, { data: { item: {}, used_in: null } })
      .on(`POST ${MOULD}/used_in`, { error: { code: 409, message: 'IN_USE' } });
    await page.saveItem();
    fake.on(`POST ${MOULD}/used_in`, () => Promise.reject(new TypeError('Failed to fetch')));
    await page.saveItem();
    expect(close).not.toHaveBeenCalled();

    fake.on(`GET ${MOULD}`, { data: { item: {}, used_in } }).on(`PUT ${MOULD}/used_in/4`, { data: {} });
    page.use.value.use_remarks = 'Night shift';
    await page.saveItem();
    const sent = fake.requests.filter(({ method }) => method !== 'GET');
    expect(sent.map(({ method }) => method)).toEqual(['POST', 'POST', 'PUT']);
    expect([sent[0].body, sent[2].body]).toMatchObject([
      { action: '' },
      { action: 'edit', use_remarks: 'Night shift' },
    ]);
    expect(close).toHaveBeenCalled();
  });
});
