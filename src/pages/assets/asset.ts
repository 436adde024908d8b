import type { Attachment } from '../../providers/records/attachment';
import type { DataServiceProvider } from '../../providers/server/data-service-provider';
import { codeInPath, MOBILE } from '../../providers/server/eam-server';
import type { HandBack } from '../../providers/navigation/open-page';

export const REGISTER = `${MOBILE}/assets/register`;

export function assetPath(code: string): string {
  return `${REGISTER}/${codeInPath(code)}`;
}

/** The asset's name for `RunningSaves`. */
export function assetSave({ asset_id }: Pick<AssetForm, 'asset_id'>): string {
  return `asset ${asset_id}`;
}

type Id = number | string | null;
/** Free fields, named by the site's definitions. */
type FreefieldValues = Record<`asset_ff_${number}`, string | null>;

/** What the form changes of an asset. The texts beside the ids are for the screen alone. */
export interface AssetForm extends FreefieldValues {
  /** "" until the asset is stored. */
  asset_id: Id;
  asset_code: string;
  asset_name: string;
  /** 0 a physical asset, 1 a functional location, 5 a location. */
  asset_nature: number;
  location_id: Id;
  location: string;
  asset_status: Id;
  status: string;
  asset_class_id: Id;
  class: string;
  asset_type_id: Id;
  type: string;
  criticality_id: Id;
  criticality: string;
  function_id: Id;
  function: string;
  asset_cost_center_id: Id;
  cost_center: string;
  supplier_id: Id;
  supplier_code: string;
  supplier_name: string;
  manufacturer_id: Id;
  manufacturer_code: string;
  manufacturer_name: string;
  asset_model: string;
  asset_serial_number: string;
  asset_alternative_code: string;
}

/** An entry of the register as the server keeps it. */
export interface Asset extends AssetForm {
  /** HTML, like the two below. */
  asset_description: string | null;
  asset_safety_instruction: string | null;
  asset_forbidden_action: string | null;
  /** Who answers for the asset; absent when nobody does. */
  employee_code?: string | null;
  employee_name?: string | null;
  employee_phone?: string | null;
  /** In degrees; a longitude of "0" means no position. */
  asset_latitude: string;
  asset_longitude: string;
  asset_altitude: string;
  /** Its picture as an image source, or "". */
  base64: string | null;
  asset_acquisition_date: string;
  asset_manufacture_date: string;
  asset_installation_date: string;
  asset_service_start_date: string;
  asset_warranty_date: string;
}

export interface AssetCharacteristic {
  name: string;
  value: string | null;
  unit: string | null;
  /** Null until the asset has a value for it. */
  line_id: number | null;
}

interface CodeRow {
  code: string;
  name: string;
}

/** A maintenance request or a work order of the asset. */
export interface AssetWorkRow {
  id: number;
  name: string;
  status: number;
  time: string;
}

/** An asset with all that is linked to it. */
export interface AssetBundle {
  item: Asset;
  characteristics: AssetCharacteristic[];
  parameters: CodeRow[];
  bom: (CodeRow & { specification: string | null; bom_remark: string | null })[];
  documents: (CodeRow & { ext: string })[];
  attachments: Attachment[];
  /** 1 when there are any. */
  calibrations: number;
  requests: AssetWorkRow[];
  mps: (CodeRow & { time: string })[];
  wos: AssetWorkRow[];
}

/** What the list of assets learns from the screens above it. */
export interface AssetHandBack extends HandBack {
  kind: 'asset';
  id: number | string;
  name: string;
  /** Its picture, if it has one. */
  base64?: string | null;
  isNew?: boolean;
}

export function blankAsset(): AssetForm {
  const freefields = Object.fromEntries(Array.from({ length: 15 }, (_, at) => [`asset_ff_${at + 1}`, '']));
  return {
    asset_id: '',
    asset_code: '',
    asset_name: '',
    asset_nature: 0,
    location_id: '',
    location: '',
    asset_status: 1,
    status: '',
    asset_class_id: 0,
    class: '',
    asset_type_id: 0,
    type: '',
    criticality_id: 0,
    criticality: '',
    function_id: 0,
    function: '',
    asset_cost_center_id: 0,
    cost_center: '',
    supplier_id: '',
    supplier_code: '',
    supplier_name: '',
    manufacturer_id: '',
    manufacturer_code: '',
    manufacturer_name: '',
    asset_model: '',
    asset_serial_number: '',
    asset_alternative_code: '',
    ...freefields,
  };
}

/** After a change of the register: the lists must not show the old one for days. */
export async function clearAssetLists(dataService: DataServiceProvider): Promise<void> {
  const groups = ['searchRegister', 'lazyStructure', 'loadStructure'] as const;
  await Promise.allSettled(groups.map((group) => dataService.clearGroup(group)));
}
