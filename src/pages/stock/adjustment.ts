import type { LinePart } from '../../components/document/spare-part-chooser';
import { MOBILE } from '../../providers/server/eam-server';

export const ADJUSTMENTS = `${MOBILE}/stock/adjustments`;

/** From so many lines on an adjustment shows them on a screen of their own. */
export const MANY_LINES = 15;

/** A stock is counted, and what the server holds of it put right. */
export interface StockAdjustment {
  adjustment_id: number | '';
  adjustment_status: number;
  /** 1: single parts, 2: part of the stock, 3: all of it. */
  adjustment_type: number | string;
  adjustment_description: string;
  adjustment_time: string;
  adjustment_location_id: number;
  location_code: string;
  location_name: string;
}

export interface StockAdjustmentDetail extends LinePart {
  adjustment_details_id: number | '';
  /** What there should be. */
  adjustment_qty_expected?: number | string | null;
  /** Empty until somebody has counted. */
  adjustment_qty_counted: number | string | null;
  adjustment_details_remarks: string;
}

/** How much more was counted than expected; undefined where nothing was counted, or nothing is known. */
export function differenceOf(line: StockAdjustmentDetail): number | undefined {
  const { adjustment_qty_counted: counted, adjustment_qty_expected: expected } = line;
  if (counted == null || counted === '' || expected === undefined) return undefined;
  const difference = Number(counted) - Number(expected);
  return Number.isNaN(difference) ? undefined : difference;
}
