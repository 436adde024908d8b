import type { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { CONFIG } from '../../../providers/records/site-config';
import type { TaskGroup, WoTask } from '../../../providers/records/work-order-task';

export const [NOT_DONE, ACTION_DONE, ISSUE_FIXED, PROBLEM_FOUND, NOT_AVAILABLE] = [0, 1, 2, 3, 4];

const SCAN_ICONS = ['', 'qr-code-outline', 'radio', 'wifi'];

/** How the technician proves to be at the asset; "" when he needn't. */
export function scanIcon({ wo_task_man_scan }: WoTask): string {
  return SCAN_ICONS[Number(wo_task_man_scan)] ?? '';
}

export function isOpen({ task_result_code }: WoTask): boolean {
  // A plan's tasks have none yet.
  return Number(task_result_code ?? NOT_DONE) === NOT_DONE;
}

/** Also an empty group. */
export function isDone({ asset_task }: TaskGroup): boolean {
  return !asset_task.some(isOpen);
}

/** Whether a task takes a reading. */
export function hasParameter({ parameter_id }: WoTask): boolean {
  return Number(parameter_id) !== 0;
}

/** Whether a result takes a photo: for this task, for all work of the type, or for all tasks of the site. */
export function needsPicture(task: WoTask, wo_type_code: string, basicCtrl: BasicDataProvider): boolean {
  const task_photos = basicCtrl.config(CONFIG.task_photos);
  const isForAll = task_photos !== '' && ['1', wo_type_code].includes(task_photos);
  return isForAll || Number(task.mp_task_req_pic) === 1;
}
