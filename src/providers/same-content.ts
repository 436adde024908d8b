import { toLocalIso } from './server/server-time';

/** Nothing else: a remark may begin with a time. */
const TIME = /^\d{4}-\d\d-\d\d[T ]\d\d:\d\d(:\d\d(\.\d+)?)?(Z|[+-]\d\d:?\d\d)?$/;

/** Whether the server holds what was sent: it may write numbers as text and times in its own form. */
export function sameContent(sent: object, stored: object): boolean {
  const record = stored as Record<string, unknown>;
  return Object.entries(sent).every(([name, value]) => plain(value) === plain(record[name]));
}

/** Whether a field shows the same with both: here "07" isn't 7. */
export function looksSame(one: unknown, other: unknown): boolean {
  return shown(one) === shown(other);
}

function plain(value: unknown): string {
  const text = shown(Array.isArray(value) ? String(value) : value);
  return text && !Number.isNaN(Number(text)) ? String(Number(text)) : text;
}

function shown(value: unknown): string {
  const text = typeof value === 'object' && value !== null ? JSON.stringify(value) : String(value ?? '');
  return TIME.test(text) ? toLocalIso(text).slice(0, 19) : text;
}
