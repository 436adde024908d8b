export interface Status {
  /** Its translation key. */
  key: string;
  /** Red is for what is late, refused or given up. */
  color?: string;
}

/** How far a record is, by its number: one table for each kind of record. */
export const STATUSES = {
  work_order: {
    0: { key: 'CREATED', color: 'light' },
    1: { key: 'WAITING_SP', color: 'danger' },
    2: { key: 'WAITING_OUTSOURCE', color: 'danger' },
    3: { key: 'SCHEDULED', color: 'dark' },
    4: { key: 'ON_HOLD', color: 'warning' },
    5: { key: 'ON_GOING', color: 'primary' },
    6: { key: 'FINISHED', color: 'secondary' },
    7: { key: 'CONFIRMED', color: 'secondary' },
    8: { key: 'ARCHIVED', color: 'secondary' },
    9: { key: 'CANCELLED', color: 'danger' },
  },
  request: {
    0: { key: 'CREATED' },
    6: { key: 'VALIDATED', color: 'success' },
    9: { key: 'DECLINED', color: 'danger' },
  },
  permit: {
    0: { key: 'CREATED', color: 'light' },
    1: { key: 'CONFIRMED', color: 'danger' },
    2: { key: 'PERMIT.STATUS.RETURNED', color: 'danger' },
    5: { key: 'PERMIT.STATUS.ON_GOING', color: 'primary' },
    6: { key: 'PERMIT.STATUS.FINISHED', color: 'secondary' },
    9: { key: 'CANCELLED', color: 'danger' },
  },
  /** Stock documents, requisitions, and purchase orders in their list. */
  document: {
    0: { key: 'CREATED', color: 'light' },
    1: { key: 'PRE_SUBMITTED' },
    2: { key: 'PRE_APPROVED' },
    5: { key: 'SUBMITTED', color: 'primary' },
    6: { key: 'VALIDATED', color: 'secondary' },
    9: { key: 'CANCELLED', color: 'danger' },
  },
  exam: {
    0: { key: 'CREATED', color: 'light' },
    5: { key: 'ON_GOING', color: 'primary' },
    6: { key: 'FINISHED', color: 'secondary' },
  },
  purchase_order: {
    0: { key: 'CREATED', color: 'light' },
    5: { key: 'SUBMITTED', color: 'primary' },
    6: { key: 'VALIDATED', color: 'secondary' },
    9: { key: 'DECLINED', color: 'danger' },
  },
  calibration: {
    0: { key: 'CALIBRATION_P.TO_BE_CALIBRATED', color: 'light' },
    1: { key: 'CALIBRATION_P.SENT', color: 'warning' },
    2: { key: 'CALIBRATION_P.BACK', color: 'primary' },
    8: { key: 'ARCHIVED', color: 'secondary' },
    9: { key: 'CANCELLED', color: 'danger' },
  },
  project: {
    0: { key: 'CREATED', color: 'light' },
    1: { key: 'SUBMITTED', color: 'warning' },
    5: { key: 'ON_GOING', color: 'primary' },
    6: { key: 'CLOSED', color: 'secondary' },
    9: { key: 'CANCELLED', color: 'danger' },
  },
} satisfies Record<string, Record<number, Status>>;

export type StatusKind = keyof typeof STATUSES;

/** Undefined for a number that names none. */
export function statusOf(kind: StatusKind, status: number | string | null | undefined): Status | undefined {
  const table: Record<number, Status> = STATUSES[kind];
  return status == null || status === '' ? undefined : table[Number(status)];
}
