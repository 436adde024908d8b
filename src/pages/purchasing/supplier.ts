import { API, Data, EamServer, MOBILE } from '../../providers/server/eam-server';
import type { HandBack } from '../../providers/navigation/open-page';
import { RequestFailure } from '../../providers/server/request-failure';

export const SUPPLIERS = `${MOBILE}/purchase/suppliers`;
/** Where a supplier is written. */
export const SUPPLIER_FORMS = `${API}/purchase/suppliers`;

type Flag = 0 | 1;

/** Whoever delivers, makes or works for the plant. The site's own fields lie beside these. */
export interface Supplier {
  /** Null until the supplier is stored. */
  supplier_id: number | null;
  supplier_code: string;
  supplier_name: string;
  supplier_phone: string | null;
  supplier_email: string;
  supplier_addr_line_1: string;
  supplier_addr_line_2: string;
  supplier_post_code: string;
  supplier_city: string;
  supplier_country: string;
  supplier_website: string;
  supplier_is_supplier: Flag;
  supplier_is_manufacturer: Flag;
  supplier_is_sub_contractor: Flag;
  /** HTML. */
  supplier_description: string;
}

interface SupplierContact {
  contact_name: string;
  contact_role: string;
}

/** A spare part that the supplier sells, and his own number for it. */
export interface SupplierReference {
  sp_code: string;
  sp_name: string;
  supplier_reference: string;
}

export interface SupplierData {
  item: Supplier;
  contact?: SupplierContact[];
  reference?: SupplierReference[];
}

/** For the list below. */
export interface SupplierHandBack extends HandBack {
  code: string;
  name: string;
}

export const ROLES = [
  { member: 'supplier_is_supplier', label: 'IS_SUPPLIER' },
  { member: 'supplier_is_manufacturer', label: 'IS_MANUFACTURER' },
  { member: 'supplier_is_sub_contractor', label: 'IS_SUB_CONTRACTOR' },
] as const;

export async function readSupplier(server: EamServer, code: string): Promise<SupplierData> {
  const { data } = await server.get<Data<SupplierData>>(`${SUPPLIERS}/${encodeURIComponent(code)}`);
  if (!data.item) throw new RequestFailure({ status: 404 });
  return data;
}

export function handBackOf(supplier: Supplier | undefined): SupplierHandBack | undefined {
  if (!supplier?.supplier_id) return undefined;
  const { supplier_id: id, supplier_code: code, supplier_name: name } = supplier;
  return { kind: 'supplier', id, code, name };
}
