import { sameValue } from '../../../providers/same-value';
import type { TaskGroup, WoTask } from '../../../providers/records/work-order-task';
import { isOpen } from '../tasks/task-result';

/**
 * Whether an earlier task is still open where the site wants them done in their order: for all work orders ("1"), or
 * for the types in its list.
 */
export function skipsOpenTask(task: WoTask, groups: TaskGroup[], type_code: string, config_47: string): boolean {
  if (config_47 !== '1' && !config_47.split(',').includes(type_code)) return false;
  const tasks = groups.flatMap(({ asset_task }) => asset_task);
  const place = tasks.findIndex(({ wo_task_id }) => sameValue(wo_task_id, task.wo_task_id));
  return tasks.slice(0, place).some(isOpen);
}

/** The code at the start of a group's name. */
export function assetCode({ asset }: TaskGroup): string {
  return asset.split(' ')[0];
}
