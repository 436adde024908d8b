import { TestBed } from '@angular/core/testing';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { FakeServer } from '../../../testing/fake-server';
import { renderPage, tap, textOf } from '../../../testing/render-page';
import { AssetRegisterLifecyclePage } from './asset-register-lifecycle.page';

const PATH = '/tarvo/api/v1/assets/register/A__--__B';

describe('AssetRegisterLifecyclePage', () => {
  function open(right: number) {
    vi.spyOn(TestBed.inject(AuthProvider), 'getUserRight').mockReturnValue(right);
    vi.spyOn(TestBed.inject(DialogProvider), 'presentToast').mockResolvedValue();
    vi.spyOn(TestBed.inject(DialogProvider), 'errorAlert').mockReturnValue();
    const pick = vi.spyOn(TestBed.inject(Navigation), 'openModal');
    pick.mockResolvedValue({ value: '2027-02-28T00:30:00+01:00' });
    const dates = { asset_acquisition_date: '2016-03-14', asset_warranty_date: '0000-00-00' };
    return { fixture: renderPage(AssetRegisterLifecyclePage, { asset_code: 'A/B', ...dates }), pick };
  }

  it('saves a chosen date by itself, and shows the last one again when that fails', async () => {
    const fake = new FakeServer().on(`PATCH ${PATH}`, { data: {} });
    const { fixture } = open(2);
    expect(textOf(fixture)).not.toContain('0000');
    tap(fixture, 'WARRANTY');
    await vi.waitFor(() => expect(fake.requests).toHaveLength(1));
    expect(fake.requests[0].body).toEqual({ field: 'asset_warranty_date', value: '2027-02-28' });

    fake.on(`PATCH ${PATH}`, { error: { code: 400, message: 'NO' } });
    tap(fixture, 'ACQUISITION');
    await vi.waitFor(() => expect(fake.requests).toHaveLength(2));
    await vi.waitFor(() => expect(textOf(fixture)).toContain('ACQUISITION_DATE2016-03-14'));
    expect(textOf(fixture)).toContain('WARRANTY_DATE2027-02-28');
  });

  it('only shows the dates to those who may not change the register', () => {
    const { fixture, pick } = open(1);
    tap(fixture, 'WARRANTY');
    expect(pick).not.toHaveBeenCalled();
  });
});
