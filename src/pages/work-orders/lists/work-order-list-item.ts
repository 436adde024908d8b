import type { HandBack } from '../../../providers/navigation/open-page';
import { sameValue } from '../../../providers/same-value';
import { isNoTime, serverTime } from '../../../providers/server/server-time';
import { isClosed } from '../work-order-status';

/** A work order as the lists show it. */
export interface WorkOrderListItem {
  id: number;
  name: string;
  status: number;
  /** When the work is scheduled; zeros or "" for never. */
  time: string;
  /** Code and name in one. */
  asset: string;
  priority_id?: number;
  /** These two are the app's own. */
  priority_name?: string;
  priority_color?: string;
}

/** What a list learns from the screen of a work order above it. */
export interface WorkOrderHandBack extends HandBack {
  kind: 'wo';
  id: number | string;
  name?: string;
  status?: number;
  /** 0 for none. */
  time?: string | number;
}

/** The rows with what has changed; without the work order once it is closed. Undefined when it isn't among them. */
export function withHandBack(
  rows: WorkOrderListItem[],
  { id, name, status, time }: WorkOrderHandBack,
): WorkOrderListItem[] | undefined {
  const row = rows.find((item) => sameValue(item.id, id));
  if (!row) return undefined;
  if (status !== undefined && isClosed(status)) return rows.filter((item) => item !== row);
  const changed = {
    ...row,
    name: name ?? row.name,
    status: status ?? row.status,
    time: time === undefined ? row.time : String(time || ''),
  };
  return rows.map((item) => (item === row ? changed : item));
}

/** Work that was due before today and isn't finished. */
export function isLate({ time, status }: Pick<WorkOrderListItem, 'time' | 'status'>): boolean {
  return !isNoTime(time) && Number(status) < 6 && time.slice(0, 10) < serverTime().slice(0, 10);
}
