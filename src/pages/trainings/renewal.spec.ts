import { expiryOf, renewalsOf } from './renewal';

const until = (...dates: string[]) =>
  renewalsOf(
    dates.map((test_renewal_expiration_date) => ({ test_renewal_expiration_date })),
    'test_renewal',
  );

describe('What a test or certificate is valid for', () => {
  beforeEach(() => vi.useFakeTimers({ now: new Date('2026-03-10T15:00:00') }));
  afterEach(() => vi.useRealTimers());

  it.each([
    [['2027-03-10', '2026-03-11', '2025-03-10'], { date: '2027-03-10', days: 365 }],
    [['2025-03-09', '2026-03-09'], { date: '2026-03-09', days: -1 }],
    [['2026-03-10'], { date: '2026-03-10', days: 0 }],
    [['0000-00-00', ''], undefined],
    [[], undefined],
  ])('is the latest of %o', (dates, expected) => {
    expect(expiryOf(until(...dates))).toEqual(expected);
  });

  it('leaves out what the server has no value for', () => {
    expect(renewalsOf([{ a_issuer: null, a_issue_date: '2026-01-02', a_review_date: '0000-00-00' }], 'a')).toEqual([
      { issue_date: '2026-01-02', expiration_date: '', review_date: '', issuer: '', remarks: '' },
    ]);
  });
});
