import { TestBed } from '@angular/core/testing';
import { BasicDataProvider } from '../../providers/records/basic-data-provider';
import { LanguageProvider } from '../../providers/language-provider';
import { Money } from './money';

it.each([
  ['EUR', 'de', [[3, 0.1]], '0,30 EUR'],
  ['EUR', 'de', [[1234.5, 1000]], '1.234.500,00 EUR'],
  // Exactly half a cent, which no binary number holds; returned goods round the same way.
  ['USD', 'en', [[100, 1.00005]], '100.01 USD'],
  ['USD', 'en', [[-1, 1.005]], '-1.01 USD'],
  // Each line is rounded by itself.
  [
    '€',
    'en',
    [
      [1, 0.004],
      [1, 0.004],
      [1, 0.004],
    ],
    '0.00 €',
  ],
  ['JPY', 'cn', [['3', '33.5']], '101 JPY'],
  ['TND', 'en', [[1, 1.0005]], '1.001 TND'],
  [
    '',
    'en',
    [
      [null, 5],
      ['', 7],
    ],
    '0.00',
  ],
] as const)('%s in %s: %o cost %s', (currency, language, lines, text) => {
  vi.spyOn(TestBed.inject(BasicDataProvider), 'config').mockReturnValue(currency);
  TestBed.inject(LanguageProvider).current = language;
  const total = TestBed.inject(Money).total(lines.map(([quantity, price]) => ({ quantity, price })));
  expect(total.replaceAll('\u00a0', ' ')).toBe(text);
});
