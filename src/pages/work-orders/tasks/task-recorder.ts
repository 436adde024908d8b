import { inject, Injectable } from '@angular/core';
import { DialogProvider } from '../../../providers/dialog-provider';
import { isRefusal } from '../../../providers/offline/refusal';
import { TaskProvider } from '../../../providers/offline/task-provider';
import type { WoTask } from '../../../providers/records/work-order-task';

/** What became of a result: on the server, on the device until it can be sent, or nowhere. */
export type RecordOutcome = 'sent' | 'waiting' | 'refused';

/** Writes down what came of a task, and tells the user what the server made of it. */
@Injectable({ providedIn: 'root' })
export class TaskRecorder {
  private readonly taskCtrl = inject(TaskProvider);
  private readonly dialogCtrl = inject(DialogProvider);

  /** The result shows at once, and is taken back when the server refuses it. */
  async record(task: WoTask, result = task.task_result_code): Promise<RecordOutcome> {
    const before = task.task_result_code;
    task.task_result_code = result;
    try {
      if (!(await this.taskCtrl.updateTask(task))) return 'waiting';
      void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
      return 'sent';
    } catch (failure) {
      if (isRefusal(failure) && task.task_result_code === result) task.task_result_code = before;
      this.dialogCtrl.handle_error(failure);
      return 'refused';
    }
  }

  /** Whether all that is open on the asset can't be done either. */
  wantsForAsset(): Promise<boolean> {
    return this.dialogCtrl.stdConfirm('CONFIRM', 'WANT_ALL_TASK_NOT_AVAILABLE', 'OK', 'NO');
  }

  /** Gives the task's result to all open tasks of its asset; true when it stands. */
  async recordForAsset(task: WoTask): Promise<boolean> {
    try {
      const reply = await this.taskCtrl.setEqpNotAvailable(task);
      if (reply) void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
      else this.taskCtrl.tellNoNetwork();
      return true;
    } catch (failure) {
      this.dialogCtrl.handle_error(failure);
      return false;
    }
  }
}
