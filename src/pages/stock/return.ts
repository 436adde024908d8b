import type { LinePart } from '../../components/document/spare-part-chooser';
import { MOBILE } from '../../providers/server/eam-server';

export const RETURNS = `${MOBILE}/stock/returns`;

/** Parts of an issue that come back into the stock. The site's own fields lie beside these. */
export interface StockReturn {
  return_id: number | '';
  return_code: string;
  return_status: number;
  issue_id: number | '';
  issue_code: string;
  /** Who got the parts, as a text. */
  issue_employee: string;
  /** The requester. */
  employee_id: number | '';
  employee_code: string;
  employee_name: string;
  /** What the parts were issued for, if it was a work order. */
  wo_id?: number | null;
  wo_name?: string;
  return_time: string;
  return_description: string;
}

export interface StockReturnDetail extends LinePart {
  /** Null until it is stored. */
  return_details_id: number | null;
  return_qty: number | string;
  /** The line of the issue that comes back, and how much of it may. */
  issue_details_id: number | null;
  issue_qty?: number | string | null;
}

/** What a return takes over of its issue. */
export interface IssuePick {
  id: number;
  code: string;
  /** Who got the parts, as a text. */
  employee: string;
}

/** A line of an issue, as far as it can come back. */
export interface IssuedLinePick {
  code: string;
  name: string;
  specification: string;
  storage_bin: string;
  unit: string;
  issue_qty: number;
  /** Without what was returned before; not every server tells it. */
  can_be_return?: number | null;
  issue_details_id: number;
}
