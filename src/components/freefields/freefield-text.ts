import type { Freefield } from '../../providers/records/basic-data';
import { datePattern, formatTime } from '../../providers/server/server-time';

/** The value of a field that the site has defined, as the user reads it. */
export function freefieldText({ type }: Pick<Freefield, 'type'>, value: unknown, time_format: string): string {
  const text = String(value ?? '');
  if (type === 'datetime') return formatTime(text, time_format);
  return type === 'date' ? formatTime(text, datePattern(time_format)) : text;
}
