import { TestBed } from '@angular/core/testing';
import { provideTranslateLoader, provideTranslateService, TranslateService } from '@ngx-translate/core';
import { DeviceLocale } from '../platform/device-locale';
import { FakeServer } from '../testing/fake-server';
import { DeviceStorage } from './device-storage';
import { LanguageProvider, TextTableLoader } from './language-provider';

describe('LanguageProvider', () => {
  /** What the device says: its own language, or only the web view's. */
  function setUp(preferred: string | undefined, webViewLanguage = 'en') {
    const preferredLanguage = async () => preferred ?? Promise.reject(new Error('not told'));
    TestBed.overrideProvider(DeviceLocale, { useValue: { preferredLanguage, webViewLanguage } });
    TestBed.configureTestingModule({
      providers: [provideTranslateService({ loader: provideTranslateLoader(TextTableLoader) })],
    });
    new FakeServer().on('GET /', { OK: 'OK', MENU: { EXAMS: 'Exams', TESTS: 'Tests' } });
    return TestBed.inject(LanguageProvider);
  }

  it.each([
    [null, 'zh-TW', '', 'hk'],
    [null, 'zh-HK', '', 'cn'],
    [null, 'fr-FR', '', 'fr'],
    [null, 'es-ES', '', 'en'],
    [null, undefined, 'zh-HK', 'hk'],
    [null, undefined, 'zh-TW', 'cn'],
    [null, undefined, 'de-AT', 'de'],
    [null, undefined, 'es-ES', 'cn'],
    ['vi', 'fr-FR', '', 'vi'],
    ['es', 'fr-FR', '', 'cn'],
  ])('with %s stored on a device in %s (%s) starts in the right language', async (stored, device, webView, code) => {
    const language = setUp(device, webView);
    if (stored) await TestBed.inject(DeviceStorage).set('lang', stored);
    await language.chooseAtStart();
    expect([language.current, language.default]).toEqual([code, code]);
  });

  it.each([
    ['in their groups', { MENU: { EXAMS: 'Quiz' } }],
    ['under their whole keys', { 'MENU.EXAMS': 'Quiz' }],
  ])('lays texts of a server that come %s over tables that are there, and those to come', async (_, texts) => {
    const language = setUp('en');
    const translate = TestBed.inject(TranslateService);
    await language.use('en');
    language.override(JSON.stringify({ en: texts, de: texts }));
    for (const json of [undefined, '', 'null', '"text"', '{', '{"en": null}']) language.override(json);
    for (const code of ['en', 'de']) {
      await language.use(code);
      expect(translate.instant(['OK', 'MENU.EXAMS', 'MENU.TESTS'])).toEqual({
        OK: 'OK',
        'MENU.EXAMS': 'Quiz',
        'MENU.TESTS': 'Tests',
      });
    }
  });
});
