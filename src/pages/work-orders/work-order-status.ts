/** How far a work order is, by its number. From 8 on it is closed, and opens in the history. */
const STATUSES = [
  { key: 'CREATED', color: 'light' },
  { key: 'WAITING_SP', color: 'danger' },
  { key: 'WAITING_OUTSOURCE', color: 'danger' },
  { key: 'SCHEDULED', color: 'dark' },
  { key: 'ON_HOLD', color: 'warning' },
  { key: 'ON_GOING', color: 'primary' },
  { key: 'FINISHED', color: 'secondary' },
  { key: 'CONFIRMED', color: 'secondary' },
  { key: 'ARCHIVED', color: 'secondary' },
  { key: 'CANCELLED', color: 'danger' },
] as const;

export const [ON_HOLD, ON_GOING, FINISHED, CONFIRMED, ARCHIVED, CANCELLED] = [4, 5, 6, 7, 8, 9];

export const WORK_ORDER_STATUSES = STATUSES.map(({ key }, status) => ({ status, key }));

/** The translation key of a status; "" for a number that names none. */
export function statusKey(status: number | string): string {
  return STATUSES[Number(status)]?.key ?? '';
}

export function colorBadge(status: number | string): string {
  return STATUSES[Number(status)]?.color ?? '';
}

export function isClosed(status: number | string): boolean {
  return Number(status) > CONFIRMED;
}
