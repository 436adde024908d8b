import dayjs from 'dayjs';
import utc from 'dayjs/plugin/utc';

dayjs.extend(utc);

/**
 * The forms in which times travel. The server writes the site's wall clock without a zone, "YYYY-MM-DD HH:mm:ss",
 * and zeros for no time; forms keep the same clock as "YYYY-MM-DDTHH:mm:ss.SSS".
 */
const SERVER_TIME = 'YYYY-MM-DD HH:mm:ss';
const LOCAL_ISO_TIME = 'YYYY-MM-DDTHH:mm:ss.SSS';

export function isNoTime(time: string | number | null | undefined): boolean {
  return !time || time === '0' || String(time).startsWith('0000-00-00');
}

export function serverTime(time: Date = new Date()): string {
  return dayjs(time).format(SERVER_TIME);
}

/** The value of a date field for a time of the server; "" for none. */
export function toLocalIso(time: string | Date | null | undefined): string {
  if (time instanceof Date) return dayjs(time).format(LOCAL_ISO_TIME);
  if (!time || isNoTime(time)) return '';
  const read = wallClock(time);
  return read.isValid() ? read.format(LOCAL_ISO_TIME) : '';
}

/** A time of the server in the given pattern; "" for none, and a text that is no time as it came. */
export function formatTime(time: string | number | null | undefined, pattern: string): string {
  if (!time || isNoTime(time)) return '';
  const read = typeof time === 'number' ? dayjs(time) : wallClock(time);
  return read.isValid() ? read.format(pattern) : String(time);
}

/** A pattern for dates and times without its clock, which some languages put first. */
export function datePattern(pattern: string): string {
  return pattern.replace(/[,\s]*H+[^DMY]*?mm?[,\s]*/, '');
}

/**
 * Keeps the clock as it is written, also in the hour that the device's own zone leaves out in spring. Only a text
 * with an offset is turned into the device's time.
 */
function wallClock(time: string): dayjs.Dayjs {
  return /T.*(Z|[+-]\d\d:?\d\d)$/.test(time) ? dayjs(time) : dayjs.utc(time);
}
