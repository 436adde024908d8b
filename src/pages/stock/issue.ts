import type { LinePart } from '../../components/document/spare-part-chooser';
import { API, MOBILE } from '../../providers/server/eam-server';

export const ISSUES = `${MOBILE}/stock/issues`;
/** Where the server knows an issue by its code. */
export const ISSUES_BY_CODE = `${API}/stock/issues`;

/** Parts that leave a stock, for a work order or another target. The site's own fields lie beside these. */
export interface StockIssue {
  issue_id: number | '';
  issue_code: string;
  issue_status: number;
  issue_time: string;
  /** The place in `TARGETS`. */
  issue_destination: number;
  issue_location_id: number;
  location_code: string;
  location_name: string;
  /** The requester. */
  employee_id: number | '';
  employee_code: string;
  employee_name: string;
  issue_cost_center_id: number | null;
  cost_center_code: string;
  cost_center_name: string;
  wo_id: number | null;
  wo_name: string;
  wo_status?: number;
  issue_to_stock_id: number | null;
  to_stock_code: string;
  to_stock_name: string;
  issue_to_supplier_id: number | null;
  supplier_code: string;
  supplier_name: string;
  issue_to_asset_id: number | null;
  to_asset_code: string;
  to_asset_name: string;
  issue_to_contract_id: number | null;
  to_contract_code: string;
  to_contract_name: string;
  issue_prevalidated_by: string;
  issue_prevalidated_time: string;
  issue_validation_time: string;
  issue_decliner: string;
  issue_decline_time: string;
  issue_decline_reason: string;
}

export interface StockIssueDetail extends LinePart {
  issue_details_id: number | '';
  issue_qty: number | string;
  /** In the stock; a line may not ask for more. */
  sp_current_quantity?: number | string;
  issue_sp_unit_price?: number;
  issue_details_remarks: string;
}

interface Target {
  /** As a choice, and as the row that shows what was chosen. */
  choice: string;
  label: string;
  picker: `ModalSearch${'Wo' | 'Stock' | 'Supplier' | 'Asset' | 'Contract'}Page`;
  id: keyof StockIssue;
  code: keyof StockIssue;
  name: keyof StockIssue;
}

export const TO_WORK_ORDER = 0;
export const TO_ASSET = 3;
export const TO_CONTRACT = 4;

/** Where the parts may go; the place in this list is the server's number for it. */
export const TARGETS: Target[] = [
  {
    choice: 'WORK_ORDER',
    label: 'WORK_ORDER',
    picker: 'ModalSearchWoPage',
    ...{ id: 'wo_id', code: 'wo_id', name: 'wo_name' },
  },
  {
    choice: 'OTHER_STOCK',
    label: 'TO_STOCK',
    picker: 'ModalSearchStockPage',
    ...{ id: 'issue_to_stock_id', code: 'to_stock_code', name: 'to_stock_name' },
  },
  {
    choice: 'SUPPLIER',
    label: 'TO_SUPPLIER',
    picker: 'ModalSearchSupplierPage',
    ...{ id: 'issue_to_supplier_id', code: 'supplier_code', name: 'supplier_name' },
  },
  {
    choice: 'ASSET',
    label: 'TO_ASSET',
    picker: 'ModalSearchAssetPage',
    ...{ id: 'issue_to_asset_id', code: 'to_asset_code', name: 'to_asset_name' },
  },
  {
    choice: 'CONTRACT',
    label: 'TO_CONTRACT',
    picker: 'ModalSearchContractPage',
    ...{ id: 'issue_to_contract_id', code: 'to_contract_code', name: 'to_contract_name' },
  },
];
