import type { HandBack } from '../../../providers/navigation/open-page';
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

/** The row with what has changed; undefined once the work order is closed. */
export function withHandBack(
  row: WorkOrderListItem,
  { name = row.name, status = row.status, time = row.time }: WorkOrderHandBack,
): WorkOrderListItem | undefined {
  return isClosed(status) ? undefined : { ...row, name, status, time: String(time || '') };
}

/** Work that was due before today and isn't finished. */
export function isLate({ time, status }: Pick<WorkOrderListItem, 'time' | 'status'>): boolean {
  return !isNoTime(time) && Number(status) < 6 && time.slice(0, 10) < serverTime().slice(0, 10);
}
