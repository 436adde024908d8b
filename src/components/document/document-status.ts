/**
 * How far a stock document, a requisition or a purchase order is, by its number. Below 6 it is open and can be
 * changed; -1 is one that was never saved, -2 one that isn't loaded yet.
 */
const STATUSES: Record<number, { key: string; color?: string }> = {
  0: { key: 'CREATED', color: 'light' },
  1: { key: 'PRE_SUBMITTED' },
  2: { key: 'PRE_APPROVED' },
  5: { key: 'SUBMITTED', color: 'primary' },
  6: { key: 'VALIDATED', color: 'secondary' },
  9: { key: 'CANCELLED', color: 'danger' },
};

/** The translation key of a status; "" for a number that names none. */
export function statusName(status: number | string): string {
  return STATUSES[Number(status)]?.key ?? '';
}

export function colorBadge(status: number | string): string | undefined {
  return STATUSES[Number(status)]?.color;
}

/** Validated or cancelled: nothing of the document can be changed any more. */
export function isFinal(status: number | string): boolean {
  return Number(status) >= 6;
}
