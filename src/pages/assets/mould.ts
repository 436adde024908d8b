import { API, codeInPath } from '../../providers/server/eam-server';

export const MOULDS = `${API}/assets/moulds`;

export function mouldPath(code: string): string {
  return `${MOULDS}/${codeInPath(code)}`;
}

/** The mould's name for `RunningSaves`. */
export function mouldSave(code: string): string {
  return `mould ${code}`;
}

/** An asset that is mounted on others for a while. Free fields stand beside these, named by the site's definitions. */
export interface Mould {
  asset_id: number;
  asset_code: string;
  asset_name: string;
  asset_model: string;
  asset_serial_number: string;
  status: string;
  /** Where it is stored: the stock's text, and the bin in the first free field. */
  location: string;
  asset_ff_1: string;
  supplier_code: string;
  supplier_name: string;
  manufacturer_code: string;
  manufacturer_name: string;
  /** HTML. */
  asset_description: string | null;
  /** Its picture as an image source, or "". */
  base64: string;
}

/** The time that a mould spends on a machine. */
export interface MouldUse {
  /** Null until the use is stored. */
  used_in_id: number | null;
  /** The machine. */
  used_in_asset_id: number | null;
  to_asset_code: string;
  to_asset_name: string;
  use_remarks: string | null;
  use_start_time: string | null;
  /** Null while the mould is mounted. */
  use_end_time: string | null;
  use_quantity: number | string | null;
  /** What a request does to a stored use. */
  action: '' | 'edit' | 'end';
}

/** The use that the form starts, corrects or ends. */
export type UseAction = 'start' | 'edit' | 'end';
