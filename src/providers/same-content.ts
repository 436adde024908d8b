import { toLocalIso } from './server/server-time';

/** Whether the server holds what was sent: it may write numbers as text and times in its own form. */
export function sameContent(sent: object, stored: object): boolean {
  const record = stored as Record<string, unknown>;
  return Object.entries(sent).every(([name, value]) => plain(value) === plain(record[name]));
}

function plain(value: unknown): string {
  const isRecord = typeof value === 'object' && value !== null && !Array.isArray(value);
  const text = isRecord ? JSON.stringify(value) : String(value ?? '');
  if (text && !Number.isNaN(Number(text))) return String(Number(text));
  return /^\d{4}-\d\d-\d\d[T ]\d\d:/.test(text) ? toLocalIso(text).slice(0, 19) : text;
}
