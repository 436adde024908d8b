/** One task of a work order. Numbers may come as text; site-defined fields stand beside the named ones. */
export interface WoTask {
  wo_task_id: number;
  wo_id: number;
  task_name: string;
  /** Instructions, as HTML. */
  mp_task_details: string;
  asset_code: string;
  asset_name: string;
  /** 0 not done, 1 action done, 2 issue fixed, 3 problem found, 4 equipment not available. */
  task_result_code: number | string;
  wo_task_remark: string;
  /** 0 when the task takes no reading. */
  parameter_id: number;
  parameter_code: string;
  parameter_name: string;
  parameter_unit: string;
  parameter_last_value: number | string | null;
  reading: number | string | null;
  /** The reading has passed the alarm's limit, as the server said when it was saved. */
  in_alarm?: boolean;
  /** The check before the task: 0 none, 1 QR code, 2 UHF RFID tag, 3 NFC tag. */
  wo_task_man_scan: number;
  /** The tag's code; "" for the asset's. */
  rfid_code: string;
  /** 1 when every result needs a remark. */
  req_remarks: number;
  /** 1 when a photo has to be taken before the result. */
  mp_task_req_pic: number;
  /** 1 when the result is chosen among the task's free fields. */
  mp_task_ff_clickable?: number;
  /** The free field that was chosen. */
  wo_task_result?: string;
  /** The file with the instructions. */
  mp_task_attachment: string;
  wo_task_sequence: number;

  [freefield: string]: unknown;
}

/** The tasks on one asset, in the order in which they are to be done. */
export interface TaskGroup {
  /** The asset's code, a blank and its name. */
  asset: string;
  asset_task: WoTask[];
}

export interface TaskResult {
  key: string;
  icon: string;
  color: string;
}

/** What can come of a task, by its number. */
export const TASK_RESULTS: readonly TaskResult[] = [
  { key: 'NOT_DONE', icon: '', color: '' },
  { key: 'ACTION_DONE', icon: 'checkbox-outline', color: 'success' },
  { key: 'ISSUE_FIXED', icon: 'alert-circle', color: 'warning' },
  { key: 'PROBLEM_FOUND', icon: 'warning', color: 'danger' },
  { key: 'EQUIPMENT_NOT_AVAILABLE', icon: 'remove-circle', color: 'medium' },
];
