import type { Attachment } from '../../providers/records/attachment';
import type { EmployeeLineEdit as EmployeeLine } from '../../providers/offline/entries';
import type { SignatureRecord } from '../../providers/offline/lay-entry';
import type { StoredCopy } from '../../providers/offline/work-order-copies';
import type { TaskGroup } from '../../providers/records/work-order-task';

export type { EmployeeLine, SignatureRecord };

/** The families of work-order types. */
type TypeType = 'CORR' | 'PREV' | 'IMP' | '';

/** A time of the server; zeros, 0 and "" are none. */
export type WorkOrderTime = string | number;

/** The work order itself, as the server sends it. Site-defined fields stand beside the named ones. */
export interface WorkOrder {
  wo_id: number;
  wo_name: string;
  wo_asset_id: number;
  asset_code: string;
  asset_name: string;
  wo_status: number;
  type_type: TypeType;
  type_code: string;
  type_name: string;
  wo_type_id: number;
  priority_code: string;
  priority_name: string;
  wo_priority_id: number;
  speciality_code: string;
  wo_speciality_id: number;
  location_code: string;
  location_name: string;
  /** HTML, like the feedback. */
  wo_description: string;
  wo_feedback: string;

  wo_creation_time: WorkOrderTime;
  wo_failure_time: WorkOrderTime;
  wo_schedule_time: WorkOrderTime;
  wo_target_time: WorkOrderTime;
  wo_finish_time: WorkOrderTime;
  /** The first start, and the last one after a hold. */
  wo_start_time: WorkOrderTime;
  wo_last_start_time: WorkOrderTime;

  /** 0 not confirmed, else the grade from 1 to 3. */
  wo_confirmation: number;
  wo_confirmation_time: WorkOrderTime;
  wo_confirmor: string;
  wo_valid1_by: string | null;
  wo_valid1_time: string | null;
  wo_valid1_remarks: string | null;
  wo_valid2_by: string | null;
  wo_valid2_time: string | null;
  wo_valid2_remarks: string | null;

  /** Hours and minutes. */
  wo_downtime: string;
  /** Hours and minutes, or a number in the site's own unit. */
  wo_prod_losses: string;
  wo_responsible: string;
  wo_responsible_id: number;
  wo_responsible_phone: string;
  mr_requester: string;
  mr_requester_phone: string;
  wo_creator: string;

  /** Where the request was made, and where the asset stands; 0 for nowhere. */
  mr_latitude: number;
  mr_longitude: number;
  mr_altitude: number | null;
  asset_latitude: number;
  asset_longitude: number;
  asset_altitude: number | null;

  asset_safety_instruction: string;
  asset_forbidden_action: string;
  /** Before the start: 1 a reminder, 2 an authorization signature, 3 a finished work permit. */
  asset_authorisation_required: number;
  /** 5: the asset is a location. */
  asset_nature: number;
  /** The procedure that the asset requires before work. */
  asset_sop_id: number | null;
  mp_code: string;
  mp_last_finish_time: WorkOrderTime;
  wo_external_cost: number;

  wo_error_message_id: number | null;
  error_message: string;
  wo_impact_function: number | null;
  fm_code: string | null;
  fm_name: string | null;
  fmec_code: string | null;
  fmec_name: string | null;
  fc_code: string | null;
  fc_name: string | null;
  ma_code: string | null;
  ma_name: string | null;
  wo_failure_mode_comment: string | null;
  wo_failure_mechanism_comment: string | null;
  wo_failure_cause_comment: string | null;
  wo_maintenance_activity_comment: string | null;

  [freefield: string]: unknown;
}

/** A planned spare part. */
export interface SparePartLine {
  /** Absent until the server has the line. */
  wo_spare_part_id?: number | null;
  sp_id?: number;
  /** "" while no part is chosen. */
  sp_code: string;
  sp_name?: string;
  sp_specification?: string;
  sp_storage_bin?: string;
  sp_current_quantity?: number;
  sp_unit?: string;
  sp_unit_price?: number;
  wo_sp_planned_quantity?: number | string | null;
  /** The server sends a blank for none; a number once loaded. */
  issued_qty?: number | string | null;
  wo_sp_remarks?: string;
  /** How many of the replaced parts were found in each condition. */
  wo_sp_cond_safe?: number | string | null;
  wo_sp_cond_ok?: number | string | null;
  wo_sp_cond_unfit?: number | string | null;
}

export interface PermitLine {
  permit_id: number;
  wp_name: string;
  permit_status: number;
}

export interface DocumentLine {
  code: string;
  name: string;
  ext: string;
}

export interface SopPlanLine {
  mp_code: string;
  mp_name: string;
  mp_last_finish_time: WorkOrderTime;
}

/** A procedure's work order, with its completion from 0 to 100. */
export interface SopOrderLine {
  wo_id: number;
  wo_name: string;
  rate: number;
  wo_status: number;
}

export interface LinkedWorkOrder {
  id: number;
  name: string;
  status: number;
}

/**
 * The whole work order, as the server sends it and as the device keeps it for work without network. The optional
 * lists stay as they were when a reply leaves them out.
 */
export interface WorkOrderBundle {
  wo: WorkOrder;
  tasks: TaskGroup[];
  attachments: Attachment[];
  spare_parts: SparePartLine[];
  employees: EmployeeLine[];
  authorization: SignatureRecord;
  acceptance: SignatureRecord;
  permits?: PermitLine[];
  documents?: DocumentLine[];
  sop_plans?: SopPlanLine[];
  sop_wos?: SopOrderLine[];
  son_wos?: LinkedWorkOrder[];
  prev_wos?: LinkedWorkOrder[];
  have_nfc?: number;
  trainings_ok?: boolean;
}

export type StoredWorkOrder = StoredCopy<WorkOrderBundle>;

export function blankWorkOrder(wo_id: number): WorkOrder {
  return {
    wo_id,
    wo_name: '',
    wo_asset_id: 0,
    asset_code: '',
    asset_name: '',
    wo_status: 0,
    type_type: '',
    type_code: '',
    type_name: '',
    wo_type_id: 0,
    priority_code: '',
    priority_name: '',
    wo_priority_id: 0,
    speciality_code: '',
    wo_speciality_id: 0,
    location_code: '',
    location_name: '',
    wo_description: '',
    wo_feedback: '',
    wo_creation_time: '',
    wo_failure_time: 0,
    wo_schedule_time: 0,
    wo_target_time: 0,
    wo_finish_time: 0,
    wo_start_time: 0,
    wo_last_start_time: 0,
    wo_confirmation: 0,
    wo_confirmation_time: 0,
    wo_confirmor: '',
    wo_valid1_by: null,
    wo_valid1_time: null,
    wo_valid1_remarks: null,
    wo_valid2_by: null,
    wo_valid2_time: null,
    wo_valid2_remarks: null,
    wo_downtime: '',
    wo_prod_losses: '',
    wo_responsible: '',
    wo_responsible_id: 0,
    wo_responsible_phone: '',
    mr_requester: '',
    mr_requester_phone: '',
    wo_creator: '',
    mr_latitude: 0,
    mr_longitude: 0,
    mr_altitude: null,
    asset_latitude: 0,
    asset_longitude: 0,
    asset_altitude: null,
    asset_safety_instruction: '',
    asset_forbidden_action: '',
    asset_authorisation_required: 0,
    asset_nature: 0,
    asset_sop_id: null,
    mp_code: '',
    mp_last_finish_time: 0,
    wo_external_cost: 0,
    wo_error_message_id: null,
    error_message: '',
    wo_impact_function: null,
    fm_code: '',
    fm_name: '',
    fmec_code: '',
    fmec_name: '',
    fc_code: '',
    fc_name: '',
    ma_code: '',
    ma_name: '',
    wo_failure_mode_comment: '',
    wo_failure_mechanism_comment: '',
    wo_failure_cause_comment: '',
    wo_maintenance_activity_comment: '',
  };
}
