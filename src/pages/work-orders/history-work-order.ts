import type { Attachment } from '../../providers/records/attachment';
import { MOBILE } from '../../providers/server/eam-server';
import type { TaskGroup } from '../../providers/records/work-order-task';
import type { EmployeeLine, LinkedWorkOrder, SparePartLine, WorkOrderTime } from './work-order';

/** The closed work orders on the server. */
export const HISTORY = `${MOBILE}/maintenance/history`;

/** A closed work order; some members bear other names than while it was open. */
export interface HistoryWorkOrder {
  wo_id: number;
  wo_name: string;
  asset_code: string;
  asset_name: string;
  location_code: string;
  location_name: string;
  wo_type_code: string;
  wo_type_name: string;
  wo_speciality_code: string;
  wo_speciality_name: string;
  wo_priority_code: string;
  wo_priority_name: string;
  wo_failure_time: WorkOrderTime;
  wo_schedule_time: WorkOrderTime;
  wo_target_time: WorkOrderTime;
  wo_finish_time: WorkOrderTime;
  wo_status: number;
  mr_requester: string;
  wo_responsible_code: string;
  wo_responsible_name: string;
  /** HTML, like the feedback. */
  wo_description: string;
  wo_feedback: string;
  wo_error_message_id: number | null;
  wo_error_message: string;
  wo_downtime: string;
  wo_prod_losses: string;

  /** The failure analysis ("fm_code", "fm_name", "fm_comment" …) and the site's own fields. */
  [member: string]: unknown;
}

export interface HistoryBundle {
  item: HistoryWorkOrder;
  tasks?: TaskGroup[];
  employees?: EmployeeLine[];
  spare_parts?: SparePartLine[];
  attachments?: Attachment[];
  son_wos?: LinkedWorkOrder[];
  prev_wos?: LinkedWorkOrder[];
}
