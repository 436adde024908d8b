import { TestBed } from '@angular/core/testing';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { FakeServer } from '../../../testing/fake-server';
import { renderPage, tap, textOf } from '../../../testing/render-page';
import { AssetRegisterLifecyclePage } from './asset-register-lifecycle.page';

const PATH = '/tarvo/api/v1/assets/register/A__--__B';
const MOBILE = '/tarvo/mobile/api/v1/assets/register/A__--__B';

describe('AssetRegisterLifecyclePage', () => {
  const dates = { asset_acquisition_date: '2016-03-14', asset_warranty_date: '0000-00-00' };

  function serve() {
    const item: Record<string, string> = { ...dates };
    return new FakeServer()
      .on(`GET ${MOBILE}`, () => ({ data: { item } }))
      .on(`PATCH ${PATH}`, ({ body }: { body: { field: string; value: string } }) => {
        item[body.field] = body.value;
        return { data: {} };
      });
  }

  function open(right: number) {
    vi.spyOn(TestBed.inject(AuthProvider), 'getUserRight').mockReturnValue(right);
    vi.spyOn(TestBed.inject(DialogProvider), 'presentToast').mockResolvedValue();
    vi.spyOn(TestBed.inject(DialogProvider), 'errorAlert').mockReturnValue();
    const pick = vi.spyOn(TestBed.inject(Navigation), 'openModal');
    pick.mockResolvedValue({ value: '2027-02-28T00:30:00+01:00' });
    return { fixture: renderPage(AssetRegisterLifecyclePage, { asset_code: 'A/B', ...dates }), pick };
  }

  it('saves a chosen date by itself, and shows the last one again when that fails', async () => {
    const fake = serve();
    const { fixture } = open(2);
    expect(textOf(fixture)).not.toContain('0000');
    tap(fixture, 'WARRANTY');
    // It shows at once.
    await vi.waitFor(() => expect(textOf(fixture)).toContain('WARRANTY_DATE2027-02-28'));
    await vi.waitFor(() => expect(fake.seen('PATCH register')).toHaveLength(1));
    expect(fake.seen('PATCH register')[0].body).toEqual({ field: 'asset_warranty_date', value: '2027-02-28' });

    fake.on(`PATCH ${PATH}`, { error: { code: 400, message: 'NO' } });
    tap(fixture, 'ACQUISITION');
    await vi.waitFor(() => expect(fake.seen('PATCH register')).toHaveLength(2));
    await vi.waitFor(() => expect(textOf(fixture)).toContain('ACQUISITION_DATE2016-03-14'));
    expect(textOf(fixture)).toContain('WARRANTY_DATE2027-02-28');
  });

  it('only shows the dates to those who may not change the register', () => {
    serve();
    const { fixture, pick } = open(1);
    tap(fixture, 'WARRANTY');
    expect(pick).not.toHaveBeenCalled();
  });
});
