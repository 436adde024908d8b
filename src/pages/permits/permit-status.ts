const KEYS: Partial<Record<number, string>> = {
  0: 'CREATED',
  1: 'CONFIRMED',
  2: 'PERMIT.STATUS.RETURNED',
  5: 'PERMIT.STATUS.ON_GOING',
  6: 'PERMIT.STATUS.FINISHED',
  9: 'CANCELLED',
};

/** The translation key of a work permit's status; "" for a number that names none. */
export function permitStatusKey(status: number | string): string {
  return KEYS[Number(status)] ?? '';
}
