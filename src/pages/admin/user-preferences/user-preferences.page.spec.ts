/*
 * Checks the preferences page in two respects: what it offers for a device, user and language, and
 * what becomes of a chosen scanner. The tests render the real page and replace what touches the
 * device, such as the browser, the scanners and the dialogs. The table of scanners compares the
 * page, the scanner provider and the storage, which have to agree at the end.
 */
import { TestBed } from '@angular/core/testing';
import { DeviceInfo } from '../../../platform/device-info';
import { IDataScanner, SpeedataScanner } from '../../../platform/handheld-scanner';
import { WebBrowser } from '../../../platform/web-browser';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { DeviceStorage } from '../../../providers/device-storage';
import { DialogProvider } from '../../../providers/dialog-provider';
import { LanguageProvider } from '../../../providers/language-provider';
import { QrScannerProvider } from '../../../providers/qr-scanner-provider';
import { settings } from '../../../settings';
import { FakeServer } from '../../../testing/fake-server';
import { renderPage, textOf } from '../../../testing/render-page';
import { UserPreferencesPage } from './user-preferences.page';

beforeEach(() => void new FakeServer());

/**
 * Has to run before the first inject of a test: TestBed refuses to override a provider once its
 * injector has been created.
 */
function onDevice(isAndroid: boolean) {
  TestBed.overrideProvider(DeviceInfo, { useValue: { isAndroid, details: async () => ({}) } });
}

it('offers what suits the device, the user and the language', () => {
  onDevice(true);
  // The very object that the page holds, so changing its code below shows at the next drawing
  // without a new page.
  const { user } = TestBed.inject(AuthProvider).preferences;
  const language = TestBed.inject(LanguageProvider);
  const open = vi.spyOn(TestBed.inject(WebBrowser), 'open').mockResolvedValue();
  const fixture = renderPage(UserPreferencesPage);

  expect(textOf(fixture)).toContain('LATEST_VERSION');
  expect(textOf(fixture)).not.toContain('CHANGELOG');
  user.code = 'APPLE';
  language.current = 'hk';
  expect(textOf(fixture)).not.toContain('LATEST_VERSION');
  expect(textOf(fixture)).toContain('CHANGELOG');
  // The keys are the app's languages, the values the parts of the address: "hk" counts as Chinese
  // and gives "cn", and "de" stands for the languages that fall back to "en".
  for (const [code, path] of Object.entries({ hk: 'cn', fr: 'fr', de: 'en' })) {
    language.current = code;
    fixture.componentInstance.openPrivacyPolicy();
    expect(open).toHaveBeenLastCalledWith(`${settings.cloud_url}/${path}/privacy`);
  }
});

describe('the choice of scanner', () => {
  // In order: the choice, the state of the scanner, and the value that must remain. A timeout
  // counts as present, since the scanner was there and merely read no code.
  it.each([
    ['true', 'there', 'true'],
    ['true', 'missing', 'false'],
    ['idataT1', 'there', 'idataT1'],
    ['idataT1', 'timeout', 'idataT1'],
    ['idataT1', 'missing', 'false'],
    ['false', 'missing', 'false'],
  ])('of %s on a device where it is %s ends with %s', async (choice, state, chosen) => {
    onDevice(true);
    // The state becomes the message of the error, which is what the page looks at to tell
    // "timeout" from a missing scanner.
    const answer = async () => {
      if (state !== 'there') throw new Error(state);
    };
    vi.spyOn(TestBed.inject(SpeedataScanner), 'start').mockImplementation(answer);
    vi.spyOn(TestBed.inject(IDataScanner), 'read').mockImplementation(async () => (await answer(), 'A-1'));
    const dialogs = TestBed.inject(DialogProvider);
    const alert = vi.spyOn(dialogs, 'stdAlert').mockResolvedValue(true);
    const toast = vi.spyOn(dialogs, 'presentToast').mockResolvedValue();
    const fixture = renderPage(UserPreferencesPage);
    const page = fixture.componentInstance;
    // Lets the page's own reading of the setting finish first. Arriving later, it could overwrite
    // the choice made below.
    await TestBed.inject(DeviceStorage).get('flash_scanner');
    const select = fixture.nativeElement.querySelector('ion-select');
    // Sets the element by hand as a user's tap would, so that the last check proves that the page
    // really puts it back.
    select.value = choice;

    await page.toggleFlash(choice);
    const stored = await TestBed.inject(DeviceStorage).get('flash_scanner');
    expect([page.flash_scanner, TestBed.inject(QrScannerProvider).use_flash, stored]).toEqual([chosen, chosen, chosen]);
    fixture.detectChanges();
    expect(select.value).toBe(chosen);
    // Either one toast or one alert: "idataT1" that stays gives [1, 0], "true" that ends as
    // "false" gives [0, 1].
    expect([toast.mock.calls.length, alert.mock.calls.length]).toEqual(chosen === choice ? [1, 0] : [0, 1]);
  });
});
