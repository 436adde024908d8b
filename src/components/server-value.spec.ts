import { TestBed } from '@angular/core/testing';
import { LanguageProvider } from '../providers/language-provider';
import { AuthProvider } from '../providers/session/auth-provider';
import { serverValues } from './server-value';

it('writes times and decimals as the user does, and leaves codes, years and names alone', () => {
  vi.spyOn(TestBed.inject(LanguageProvider), 'tag', 'get').mockReturnValue('de');
  TestBed.inject(AuthProvider).preferences.time_format = 'DD.MM.YYYY HH:mm';
  const written = TestBed.runInInjectionContext(serverValues);
  const cells = ['2026-11-20 12:40:00', '2026-11-20', '7.1', -1234.5, 4012, '2026', '00123', 'CO-501', '1.2.3', null];
  expect(cells.map(written)).toEqual([
    ...['20.11.2026 12:40', '20.11.2026', '7,1', '-1.234,5', '4012', '2026', '00123', 'CO-501', '1.2.3', ''],
  ]);
});
