import dayjs, { Dayjs } from 'dayjs';

/** One part of a date as a wheel shows it. */
export interface Wheel {
  unit: 'year' | 'month' | 'date' | 'hour' | 'minute';
  rows: string[];
  /** The value of the first row. */
  first: number;
  chosen: number;
}

const YEARS_BACK = 100;
const YEARS_AHEAD = 10;

/** The wheels for a time, the date's in the order of the language. */
export function dateWheels(time: Dayjs, locale: string, dateOnly: boolean): Wheel[] {
  const wheel = (unit: Wheel['unit'], first: number, last: number, text: (value: number) => string): Wheel => ({
    unit,
    first,
    chosen: time.get(unit) - first,
    rows: Array.from({ length: last - first + 1 }, (_, i) => text(first + i)),
  });
  const firstDay = time.date(1);
  const month = new Intl.DateTimeFormat(locale, { month: 'short' });
  const weekday = new Intl.DateTimeFormat(locale, { weekday: 'short' });
  const padded = (value: number) => String(value).padStart(2, '0');
  const thisYear = dayjs().year();
  const date = {
    year: wheel(
      'year',
      Math.min(time.year(), thisYear - YEARS_BACK),
      Math.max(time.year(), thisYear + YEARS_AHEAD),
      String,
    ),
    month: wheel('month', 0, 11, (value) => month.format(firstDay.month(value).toDate())),
    day: wheel('date', 1, time.daysInMonth(), (value) => `${weekday.format(firstDay.date(value).toDate())}, ${value}`),
  };
  const order = new Intl.DateTimeFormat(locale, { dateStyle: 'short' })
    .formatToParts()
    .flatMap(({ type }) => (type === 'year' || type === 'month' || type === 'day' ? [date[type]] : []));
  return dateOnly ? order : [...order, wheel('hour', 0, 23, padded), wheel('minute', 0, 59, padded)];
}

/** The time after a wheel was turned, on the given day of the month unless that turned; its last where it lacks the day. */
export function turned(time: Dayjs, { unit, first }: Wheel, row: number, day: number): Dayjs {
  const next = time.set(unit, first + row);
  return unit === 'date' ? next : next.date(Math.min(day, next.daysInMonth()));
}
