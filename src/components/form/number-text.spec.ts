import { readNumber, writeNumber } from './number-text';

const LANGUAGES = ['en', 'de', 'fr', 'th', 'vi', 'zh-Hans', 'zh-Hant'];

/** What a text means in every language. */
const CLEAR: [string, string | undefined][] = [
  ['12', '12'],
  ['41265', '41265'],
  ['2,5', '2.5'],
  ['2.5', '2.5'],
  ['12,50', '12.50'],
  ['1234,567', '1234.567'],
  ['1234.567', '1234.567'],
  ['12,3456', '12.3456'],
  ['0,125', '0.125'],
  ['0.125', '0.125'],
  ['-0.125', '-0.125'],
  [',5', '0.5'],
  ['.125', '0.125'],
  ['12.', '12'],
  ['1,234.50', '1234.50'],
  ['1.234,50', '1234.50'],
  ['1.234,567', '1234.567'],
  ['1 234,5', '1234.5'],
  ['1\u202f234\u00a0567,5', '1234567.5'],
  ["1'234.5", '1234.5'],
  ['1’234’567', '1234567'],
  ['1,234,567', '1234567'],
  ['1.234.567', '1234567'],
  ['-12', '-12'],
  ['\u221212,5', '-12.5'],
  ['+12', '12'],
  [' 12 \n', '12'],
  ['１２．５', '12.5'],
  ...['', '-', ',', '12-', '5-5', '--5', '1e5', '0x10', '12 kg', '€ 5', '5²', 'Infinity', '12.5.1', '1,2,3'].map(
    (text): [string, undefined] => [text, undefined],
  ),
  ...['1,234,56', '1,23,456', '12,34.5', '1.234,567,8', '0.125,5', '1 2', '12 50', '1 234.567 8', "1'234,567'8"].map(
    (text): [string, undefined] => [text, undefined],
  ),
];

it.each(LANGUAGES)('reads what is clear alike, and refuses the rest: %s', (language) => {
  expect(CLEAR.map(([text]) => [text, readNumber(text, language)])).toEqual(CLEAR);
});

it.each([
  ['en', '41265', '41.265'],
  ['th', '41265', '41.265'],
  ['zh-Hans', '41265', '41.265'],
  ['zh-Hant', '41265', '41.265'],
  ['de', '41.265', '41265'],
  ['vi', '41.265', '41265'],
  // Thousands are parted by spaces here.
  ['fr', '41.265', '41.265'],
])('takes a mark before three digits as the language does: %s', (language, comma, point) => {
  expect([readNumber('41,265', language), readNumber('41.265', language)]).toEqual([comma, point]);
  expect([readNumber('-1,250', language), readNumber('-1.250', language)]).toEqual(
    [comma, point].map((meant) => (meant === '41265' ? '-1250' : '-1.250')),
  );
});

it.each(LANGUAGES)('reads what it has written: %s', (language) => {
  const numbers = ['1.265', '-41.265', '0.125', '1234567.891', '41265', '12.50'];
  expect(numbers.map((number) => readNumber(writeNumber(number, language), language))).toEqual(numbers);
  expect(writeNumber(2.5, language)).toBe(['de', 'fr', 'vi'].includes(language) ? '2,5' : '2.5');
  expect([null, undefined, '', '12-'].map((value) => writeNumber(value, language))).toEqual(['', '', '', '12-']);
});
