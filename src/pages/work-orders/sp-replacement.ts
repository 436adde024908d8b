import { codeInPath } from '../../providers/server/eam-server';
import { WORK_ORDERS_API } from '../../providers/records/work-order-paths';

/** A spare part that was replaced on an asset. */
export interface SpReplacement {
  /** Null or absent until the server has the record. */
  replacement_sp_id?: number | null;
  replacement_sp_wo_id: number;
  asset_id: number;
  asset_code: string;
  asset_name: string;
  sp_id?: number;
  replacement_sp_time?: string;
  replacement_sp_supplier_id?: number;
  supplier_code?: string;
  supplier_name?: string;
  replacement_sp_reference?: string;
  replacement_sp_serial_number?: string;
  replacement_sp_unit_price?: number;
  replacement_sp_remarks?: string;
}

/** The work order and the spare part that the replacements are about. */
export interface ReplacementSubject {
  wo_id: number;
  asset_id: number;
  asset_code: string;
  asset_name: string;
  sp_id?: number;
  /** Empty while no part is chosen. */
  sp_code: string;
}

/** The path of their list. */
export function replacementsOf({ wo_id, sp_code = '' }: Partial<ReplacementSubject>): string {
  return `${WORK_ORDERS_API}/${wo_id}/sp_replacement/${codeInPath(sp_code)}`;
}
