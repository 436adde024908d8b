import { Injector, runInInjectionContext } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { LanguageProvider } from '../../../providers/language-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { OpenPage } from '../../../providers/navigation/open-page';
import { EngMpReleasePage } from './eng-mp-release.page';

/** What the picker hands back when it is opened in winter, in a zone with summer time. */
function picked(params: object, use: (page: EngMpReleasePage) => void = () => undefined): unknown {
  vi.stubEnv('TZ', 'Europe/Berlin');
  vi.useFakeTimers({ now: new Date('2026-01-15T09:30:20+01:00'), toFake: ['Date'] });
  const closePage = vi.fn();
  TestBed.inject(LanguageProvider).current = 'en';
  const providers = [
    { provide: OpenPage, useValue: new OpenPage('EngMpReleasePage', params, false) },
    { provide: Navigation, useValue: { closePage } },
  ];
  const injector = Injector.create({ providers, parent: TestBed.inject(Injector) });
  const page = runInInjectionContext(injector, () => new EngMpReleasePage());
  use(page);
  page.saveTime();
  return (closePage.mock.lastCall?.[1] as { value: string }).value;
}

const turn = (page: EngMpReleasePage, unit: string, text: string) => {
  const wheel = page.wheels.find((one) => one.unit === unit)!;
  page.turn(wheel, wheel.rows.indexOf(text));
};

afterAll(() => void vi.unstubAllEnvs());

it.each([
  [{ mp_next_date: '2026-07-01 08:05:07' }, '2026-07-01T08:05:07+02:00'],
  [{ mp_next_date: '2026-07-01T08:05:07+08:00' }, '2026-07-01T02:05:07+02:00'],
  [{ mp_next_date: '2026-07-01', dateOnly: true }, '2026-07-01T00:00:00+02:00'],
  [{}, '2026-01-15T09:30:20+01:00'],
  [{ mp_next_date: '0000-00-00 00:00:00' }, ''],
  [{ mp_next_date: '' }, ''],
  [{ mp_next_date: null }, ''],
  [{ mp_next_date: 'soon' }, ''],
])('keeps the value of %o', (params, expected) => {
  expect(picked(params)).toBe(expected);
});

it('gives the chosen day its own offset, and February no 31st', () => {
  const next = picked({ mp_next_date: '2026-01-31 08:00:00' }, (page) => {
    turn(page, 'year', '2028');
    turn(page, 'month', 'Feb');
  });
  expect(next).toBe('2028-02-29T08:00:00+01:00');
  const past = picked({ mp_next_date: '2026-01-31 08:00:00' }, (page) => {
    for (const month of ['Feb', 'Mar', 'Apr', 'May']) turn(page, 'month', month);
  });
  expect(past).toBe('2026-05-31T08:00:00+02:00');
  expect(picked({}, (page) => turn(page, 'month', 'Jul'))).toBe('2026-07-15T09:30:20+02:00');
});

it('takes a choice after the value was cleared', () => {
  expect(picked({ title: 'Test' }, (page) => page.clear())).toBe('');
  expect(picked({ title: 'Test' }, (page) => (page.clear(), page.now()))).toBe('2026-01-15T09:30:20+01:00');
  expect(picked({ mp_next_date: '' }, (page) => turn(page, 'year', '2027'))).toBe('2027-01-15T09:30:20+01:00');
});

it('allows today where only the day counts', () => {
  picked({ mp_next_date: '2026-01-10', dateOnly: true, latest: '2026-01-15', earliest: '2026-01-02' }, (page) => {
    page.now();
    expect(page.broken).toBe('');
    turn(page, 'month', 'Feb');
    expect(page.broken).not.toBe('');
  });
});

it('lets what has happened lie no later than the moment of the choice', () => {
  picked({ past: true }, (page) => {
    turn(page, 'year', '2027');
    expect(page.broken).not.toBe('');
    vi.setSystemTime(new Date('2026-01-15T09:50:00+01:00'));
    page.now();
    expect(page.broken).toBe('');
  });
});
