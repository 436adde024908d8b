import type { LinePart } from '../../components/document/spare-part-chooser';
import { MOBILE } from '../../providers/server/eam-server';

export const RECEIPTS = `${MOBILE}/stock/receipts`;

export const FROM_SUPPLIER = 0;
export const FROM_STOCK = 1;

/** Parts that come into a stock, from a supplier or from another stock. The site's own fields lie beside these. */
export interface StockReceipt {
  receipt_id: number | '';
  /** By which the submission knows it. */
  receipt_code: string;
  receipt_status: number;
  receipt_origin: number;
  supplier_id: number | null;
  supplier_code: string;
  supplier_name: string;
  receipt_from_stock_id: number | null;
  from_stock_code: string;
  from_stock_name: string;
  /** The stock that receives the parts. */
  receipt_location_id: number;
  location_code: string;
  location_name: string;
  receipt_time: string;
  receipt_delivery_note?: string;
  /** The employee who is asked to validate it. */
  submit_to: number | null;
}

export interface StockReceiptDetail extends LinePart {
  receipt_details_id: number | '';
  receipt_qty: number | '';
  receipt_sp_unit_price: number | '';
}
