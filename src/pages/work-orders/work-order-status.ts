import { STATUSES } from '../../providers/records/statuses';

export const [ON_HOLD, ON_GOING, FINISHED, CONFIRMED, ARCHIVED, CANCELLED] = [4, 5, 6, 7, 8, 9];

export const WORK_ORDER_STATUSES = Object.entries(STATUSES.work_order).map(([status, { key }]) => ({
  status: Number(status),
  key,
}));

/** A closed work order opens in the history. */
export function isClosed(status: number | string): boolean {
  return Number(status) > CONFIRMED;
}
