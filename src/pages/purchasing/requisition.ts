import type { LinePart } from '../../components/document/spare-part-chooser';
import { API, MOBILE } from '../../providers/server/eam-server';

export const REQUISITIONS = `${MOBILE}/purchase/requisitions`;
/** Where the header is written. */
export const REQUISITION_HEADERS = `${API}/purchase/requisitions`;

/** Spare parts that somebody needs. The site's own fields lie beside these. */
export interface Requisition {
  requisition_id: number | '';
  requisition_description: string;
  /** Code and name. */
  requisition_creator: string;
  requisition_creation_time: string;
  requisition_location_id: number;
  /** Code and name. */
  location: string;
  requisition_wo_id: number | null;
  wo_name: string;
  /** Why it was declined. */
  requisition_cancel_description: string;
  /** The employee who is asked to validate it. */
  submit_to: number | null;
  requisition_status: number;
}

export interface RequisitionDetail extends LinePart {
  requisition_details_id: number | '';
  requisition_qty: number | '';
  /** As it is typed. */
  requisition_estimated_unit_price: string;
  requisition_date: string;
  requisition_details_remarks: string;
  /** The proposed supplier's code and name. */
  supplier: string;
  requisition_details_supplier_id: number | null;
}
