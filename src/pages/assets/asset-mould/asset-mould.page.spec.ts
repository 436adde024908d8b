/*
 * Checks the mould page against a fake server: which buttons it offers, and how it closes when the
 * mould doesn't exist. The helper opens the page once and can enter it repeatedly, so a test
 * changes the server's reply in between and sees the same page react. Rights are faked before the
 * page is built, because it reads them while being created.
 */
import { TestBed } from '@angular/core/testing';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { FakeServer } from '../../../testing/fake-server';
import { renderPage, textOf } from '../../../testing/render-page';
import { AssetMouldPage } from './asset-mould.page';

/**
 * The code "F/1" holds a slash, which would split the path in two; in the address it is written as
 * "F__--__1".
 */
const MOULD = '/tarvo/api/v1/assets/moulds/F__--__1';
const item = { asset_id: 3, asset_code: 'F/1', asset_name: 'Cover', base64: '', supplier_code: '' };
const used_in = { used_in_id: 4, to_asset_code: 'DC-1', to_asset_name: 'Caster' };

describe('AssetMouldPage', () => {
  // The default of 2 is the lowest whole number that passes the page's test for more than 1, so
  // the buttons appear unless a test says otherwise.
  async function open(fake: FakeServer, right = 2) {
    vi.spyOn(TestBed.inject(AuthProvider), 'getUserRight').mockReturnValue(right);
    const fixture = renderPage(AssetMouldPage, { code: 'F/1' });
    // Calls the lifecycle hook by hand, waits until the record is no longer busy, draws the page,
    // and returns the labels of the footer's buttons.
    const enter = async () => {
      fixture.componentInstance.ionViewWillEnter();
      await vi.waitFor(() => expect(fixture.componentInstance.record.busy).toBe(false));
      textOf(fixture);
      const buttons = (fixture.nativeElement as HTMLElement).querySelectorAll('ion-footer ion-button');
      return [...buttons].map(({ textContent }) => textContent.trim());
    };
    return { fixture, enter, fake };
  }

  it('offers a new use as soon as the last one has ended', async () => {
    const { fixture, enter, fake } = await open(new FakeServer().on(`GET ${MOULD}`, { data: { item, used_in } }));
    expect(await enter()).toEqual(['MOULD_P.EDIT_USED_IN', 'MOULD_P.FINISH_USED_IN']);
    expect(textOf(fixture)).toContain('DC-1 Caster');
    // The server says in three ways that there is none.
    for (const none of [{}, { used_in: null }, { used_in: { used_in_id: null } }]) {
      // Replaces the reply for the same address. The page must drop the use it showed before, not
      // just start without one.
      fake.on(`GET ${MOULD}`, { data: { item, ...none } });
      expect(await enter()).toEqual(['MOULD_P.NEW_USED_IN']);
    }
    expect(textOf(fixture)).not.toContain('DC-1');
  });

  it('only shows the mould to those who may not use it', async () => {
    // A right of 1 is enough to see the mould but gives an empty footer.
    const { enter } = await open(new FakeServer().on(`GET ${MOULD}`, { data: { item } }), 1);
    expect(await enter()).toEqual([]);
  });

  it('closes with one alert when there is no such mould', async () => {
    const close = vi.spyOn(TestBed.inject(Navigation), 'closePage').mockResolvedValue();
    const alert = vi.spyOn(TestBed.inject(DialogProvider), 'errorAlert').mockReturnValue();
    const refusal = { error: { code: 404, message: 'NOT_FOUND' } };
    // The refusal comes in two forms: here with the HTTP status 404, further down as a plain reply
    // whose body carries the code 404.
    const { enter, fake } = await open(new FakeServer().on(`GET ${MOULD}`, Response.json(refusal, { status: 404 })));
    await enter();
    expect([close.mock.calls.length, alert.mock.calls.length]).toEqual([1, 1]);

    // Loads the mould successfully first, so that the next refusal meets a page that already has a
    // record. The totals of two show that this case too closes once and alerts once.
    fake.on(`GET ${MOULD}`, { data: { item } });
    await enter();
    fake.on(`GET ${MOULD}`, refusal);
    await enter();
    expect([close.mock.calls.length, alert.mock.calls.length]).toEqual([2, 2]);
  });
});
