import { datePattern, formatTime, serverTime, toLocalIso } from './server-time';

const SHORT = 'DD.MM.YY, HH:mm';

describe('times of the server', () => {
  // Summer time begins on the last Sunday of March at 2 o'clock: half past two doesn't exist on that day.
  beforeEach(() => {
    vi.stubEnv('TZ', 'Europe/Berlin');
    expect(new Date(2024, 6, 1).getTimezoneOffset()).toBe(-120);
  });
  afterEach(() => vi.unstubAllEnvs());

  it.each([
    ['2024-03-05 14:07:09', '2024-03-05T14:07:09.000', '05.03.24, 14:07'],
    ['2024-07-05 14:07:09', '2024-07-05T14:07:09.000', '05.07.24, 14:07'],
    ['2024-03-31 02:30:00', '2024-03-31T02:30:00.000', '31.03.24, 02:30'],
    ['2024-10-27 02:30', '2024-10-27T02:30:00.000', '27.10.24, 02:30'],
    ['2024-07-05', '2024-07-05T00:00:00.000', '05.07.24, 00:00'],
    ['2024-07-05T14:07:09.000', '2024-07-05T14:07:09.000', '05.07.24, 14:07'],
    ['2024-07-05T12:07:09Z', '2024-07-05T14:07:09.000', '05.07.24, 14:07'],
    ['0000-00-00 00:00:00', '', ''],
    ['', '', ''],
    [null, '', ''],
    ['soon', '', 'soon'],
  ])('keeps the clock of %s', (time, iso, shown) => {
    expect([toLocalIso(time), formatTime(time, SHORT)]).toEqual([iso, shown]);
  });

  it('writes the local clock', () => {
    const time = new Date('2024-07-05T12:07:09Z');
    expect([serverTime(time), toLocalIso(time)]).toEqual(['2024-07-05 14:07:09', '2024-07-05T14:07:09.000']);
  });

  it.each([
    [SHORT, 'DD.MM.YY'],
    ['HH:mm D/M/YY', 'D/M/YY'],
    ['YYYY-MM-DD HH:mm', 'YYYY-MM-DD'],
    ['D.M.YYYY H.mm', 'D.M.YYYY'],
  ])('leaves the clock out of %s', (pattern, date) => expect(datePattern(pattern)).toBe(date));
});
