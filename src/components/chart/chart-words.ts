import { formatTime } from '../../providers/server/server-time';
import { Chart, ChartLimit, Figure, toNumber } from './chart';

const LIMITS = { alarm: 'LIMIT_ALARM', warning: 'LIMIT_WARNING', goal: 'LIMIT_GOAL' };

/** How a chart's numbers and times are written in the user's language. */
export class ChartWords {
  private readonly number: Intl.NumberFormat;
  private readonly short: Intl.NumberFormat;
  private readonly day: Intl.DateTimeFormat;

  constructor(
    language: string,
    /** A text of the server, or a moment, as the user reads it. */
    private readonly written: (place: string | number) => string,
    private readonly translate: (key: string) => string,
  ) {
    this.number = new Intl.NumberFormat(language, { maximumFractionDigits: 3 });
    this.short = new Intl.NumberFormat(language, { notation: 'compact' });
    this.day = new Intl.DateTimeFormat(language, { month: 'short', day: '2-digit', timeZone: 'UTC' });
  }

  value(figure: Figure, unit = ''): string {
    const value = toNumber(figure);
    return value === null ? '' : this.number.format(value) + (unit && `\u00a0${unit}`);
  }

  limit(kind: ChartLimit['kind']): string {
    return this.translate(LIMITS[kind]);
  }

  /** On an axis, where a long number would take the room from the chart. */
  tick(value: number): string {
    return (Math.abs(value) < 100_000 ? this.number : this.short).format(value);
  }

  place({ timed }: Chart, place: string | number): string {
    return this.written(timed ? place : String(place));
  }

  /** On the time axis: the clock, and the day where one begins. */
  moment(moment: number, withYear: boolean): string {
    const time = new Date(moment);
    if (moment % 86_400_000) return `${time.getUTCHours()}:${String(time.getUTCMinutes()).padStart(2, '0')}`;
    return this.day.format(time) + (withYear ? `\n${time.getUTCFullYear()}` : '');
  }
}

/** The site's wall clock, counted as if it were UTC: no hour is missing or doubled in it. NaN for no time. */
export function moment(time: string | number): number {
  // Out of a text like "Line 3" a time would be read too.
  const clock = /^\d{4}/.test(String(time)) ? formatTime(time, 'YYYY-MM-DDTHH:mm:ss') : '';
  return Date.parse(`${clock}Z`);
}
