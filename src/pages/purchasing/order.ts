import type { LinePart } from '../../components/document/spare-part-chooser';
import { API, MOBILE } from '../../providers/server/eam-server';

export const ORDERS = `${MOBILE}/purchase/orders`;

/** Where an order is submitted and declined. Its code stands as the server made it: an encoded "/" may not arrive. */
export const pathByCode = (code: string): string => `${API}/purchase/purchase_orders/${code}`;

/** Spare parts that are ordered from a supplier. */
export interface PurchaseOrder {
  order_id: number | '';
  order_code: string;
  order_description: string;
  order_location_id: number;
  /** Code and name. */
  location: string;
  supplier_id: number | '';
  supplier_code: string;
  supplier_name: string;
  order_creator: string;
  order_creation_time: string;
  order_status: number;
  /** The employee who is asked to validate it. */
  submit_to: number | null;
  order_cancelled_by: string;
  order_cancelled_time: string;
  order_cancel_description: string;
  order_validator: string | null;
  order_validation_time: string | null;
  /** The step of the approval that waits for its answer. */
  order_next_workflow_id: number | null;
  workflow_name: string | null;
  wf_can_sign: boolean;
}

export interface PurchaseOrderDetail extends LinePart {
  order_details_id: number | '';
  order_qty: number | null;
  order_unit_price: number | null;
  order_request_date: string;
  /** The supplier's own number for the part; the server finds it. */
  sp_reference: string;
  sp_reference_id: number | '';
}
