import type { FieldEntry, WoEditEntry } from '../../../providers/offline/entries';
import type { Queued } from '../../../providers/offline/offline-queue';
import { sameValue } from '../../../providers/same-value';
import type { TaskProvider } from '../../../providers/task-provider';
import type { WorkOrder } from '../work-order';
import { FINISHED } from '../work-order-status';
import type { WorkOrderExecution } from './execution';

/**
 * Lays what was done here, and still waits for the server, over the records as the server has them. An entry that
 * the server has refused counts no more.
 */
export function layWaitingEdits(execution: WorkOrderExecution, taskCtrl: TaskProvider): void {
  const { wo, wo_id } = execution;
  if (execution.isFinished) return;
  for (const { w, s, queued } of taskCtrl.sync_status) {
    if (sameValue(w, wo_id) && !queued.refusal) wo.wo_status = s;
  }
  for (const { i, c, r, queued } of taskCtrl.sync_task) {
    const task = !queued.refusal && taskCtrl.getTask(i);
    if (task) Object.assign(task, { task_result_code: c, wo_task_remark: r });
  }
  for (const { i, v, queued } of taskCtrl.sync_reading) {
    const task = !queued.refusal && taskCtrl.getTask(i);
    if (task) task.reading = v;
  }
  for (const edit of taskCtrl.sync_fa) {
    if (sameValue(edit.wo_id, wo_id) && !edit.queued.refusal) layEdit(execution, taskCtrl, edit);
  }
}

function layEdit(execution: WorkOrderExecution, taskCtrl: TaskProvider, edit: Queued<WoEditEntry>): void {
  const { wo, employees, user } = execution;
  switch (edit.type) {
    case 'wo_task_result': {
      const task = taskCtrl.getTask(edit.data.wo_task_id);
      if (task) task.wo_task_result = edit.data.wo_task_result;
      break;
    }
    case 'employee': {
      const line = employees.find(({ wo_employee_id }) => sameValue(wo_employee_id, edit.data.wo_employee_id));
      if (line) Object.assign(line, edit.data);
      break;
    }
    case 'patch':
    case 'fa':
      showEdit(wo, edit);
      break;
    case 1:
      execution.authorization = { uploader: user, time: '', base64: edit.data_URI };
      break;
    case 2:
      wo.wo_status = FINISHED;
      execution.acceptance = { uploader: user, time: '', base64: edit.data_URI };
  }
}

/** What the work order shows for an edit of it. */
export function showEdit(wo: WorkOrder, { type, data, shows }: FieldEntry): void {
  if (type === 'patch') wo[data.field] = data.value;
  Object.assign(wo, shows);
}
