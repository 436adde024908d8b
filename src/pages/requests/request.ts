import type { Attachment } from '../../providers/records/attachment';
import { MOBILE } from '../../providers/server/eam-server';
import type { HandBack } from '../../providers/navigation/open-page';
import type { Places } from '../pickers/map-dot';

export const REQUESTS = `${MOBILE}/requests/requests`;
export const DECLINED_REQUESTS = `${MOBILE}/requests/cancelled`;

/** How far a request is. */
export const [CREATED, VALIDATED, CANCELLED] = [0, 6, 9];

/** A failure report, with the work order that was made of it. */
export interface MaintenanceRequest extends Places {
  mr_id: number;
  mr_name: string;
  /** HTML. */
  mr_description: string;
  mr_status: number;
  mr_failure_time: string;
  mr_previous_wo_id: number;
  mr_requester_id: number;
  employee_code: string;
  employee_name: string;
  employee_phone: string | null;
  location_code: string;
  location_name: string;
  asset_authorisation_required: number;
  mr_type_id: number | null;
  type_code: string;
  type_name: string;
  mr_priority_id: number | null;
  priority_code: string;
  priority_name: string;
  mr_speciality_id: number | string;
  speciality_code: string;
  speciality_name: string;
  mr_impact_function: number | string;
  mr_failure_mode_id: number | string;
  fm_code: string | null;
  fm_name: string | null;
  /** 0 for none. */
  mr_error_message_id: number | null;
  error_message: string;
  wo_id: number | null;
  /** Null while there is no work order. */
  wo_status: number | null;
  wo_responsible_id: number | null;
  wo_responsible_code: string;
  wo_responsible_name: string;
  wo_responsible_phone: string | null;
  wo_technician_id: number | null;
  wo_technician_code: string;
  wo_technician_name: string;
  wo_schedule_time: string | null;
  wo_target_time: string | null;
  wo_finish_time: string | null;
  /** HTML. */
  wo_feedback: string;
  wo_confirmation: number;
  wo_confirmation_time: string;
  wo_confirmor: string;
  /** 1 when the requester may confirm the work; absent from older servers. */
  can_confirm?: number | null;
  [freefield: `mr_ff_${number}`]: string | undefined;
}

/** What the request's screen holds, and lends to the form that changes it. */
export interface RequestRecords {
  mr: MaintenanceRequest;
  mr_attachments: Attachment[];
  wo_attachments: Attachment[];
}

/** What a list learns from the screen of a request above it. */
export interface RequestHandBack extends HandBack, Partial<Omit<RequestListItem, 'id' | 'priority_id' | 'base64'>> {
  kind: 'mr';
  id: number;
}

/** A request as the lists show it. */
export interface RequestListItem {
  id: number;
  name: string;
  status: number;
  /** Of the failure. */
  time: string;
  asset_code: string;
  asset_name: string;
  priority_id?: number;
  base64?: string;
  can_confirm?: number | null;
  wo_status?: number | null;
}

/** Whether the finished work waits for the requester's verdict. Older servers leave it to the work order's status. */
export function isToConfirm({ can_confirm, wo_status }: { can_confirm?: number | null; wo_status?: number | null }) {
  return can_confirm == null ? Number(wo_status) === 6 : Number(can_confirm) === 1;
}
