import { inject, Injectable } from '@angular/core';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { TaskProvider } from '../../../providers/offline/task-provider';
import type { WoTask } from '../../../providers/records/work-order-task';
import { ScanCheck, QR_CODE } from '../tasks/scan-check';
import { hasParameter, needsPicture } from '../tasks/task-result';
import { TaskRecorder } from '../tasks/task-recorder';
import { ON_GOING } from '../work-order-status';
import { WorkOrderExecution } from './execution';
import { StatusChange } from './status-change';
import { skipsOpenTask } from './task-order';

/** Leads from the list of tasks to a task, or straight to its result, past all that has to come first. */
@Injectable()
export class TaskOpener {
  private readonly execution = inject(WorkOrderExecution);
  private readonly status = inject(StatusChange);
  private readonly scanCheck = inject(ScanCheck);
  private readonly recorder = inject(TaskRecorder);
  private readonly taskCtrl = inject(TaskProvider);
  private readonly basicCtrl = inject(BasicDataProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);

  constructor() {
    // Each opened work order asks for label and tag again: the phone may have been carried elsewhere.
    this.taskCtrl.last_qr_code = this.taskCtrl.last_nfc_code = this.taskCtrl.last_epc_rfid = undefined;
  }

  /** Opens the task's screen, which goes on to the tasks behind it. */
  async executeTask(task: WoTask): Promise<void> {
    const { wo, tasks, config } = this.execution;
    if (skipsOpenTask(task, tasks, wo.type_code, config.config_47)) {
      return void this.dialogCtrl.stdAlert('ALERT', 'PREVIOUS_TASKS_NOT_DONE', 'CLOSE');
    }
    if (wo.wo_status < ON_GOING) {
      const wants = await this.dialogCtrl.stdConfirm('CONFIRM', 'WO_NOT_STARTED_WANT_START', 'OK', 'CANCEL');
      return wants ? this.status.changeWOstatus(ON_GOING) : undefined;
    }
    if (Number(task.wo_task_man_scan) === QR_CODE && !(await this.scanCheck.scanQRcode(task))) return;
    await this.navigation.openModal('WoExecuteTaskPage', task);
  }

  /** One tap in the list. What takes more than that opens the task. */
  async feedbackTask(result: number, task: WoTask): Promise<void> {
    if (this.execution.wo.wo_status < ON_GOING) return this.status.updateWOstatus(ON_GOING);
    if (this.demandsScreen(task)) return this.executeTask(task);
    if (Number(task.wo_task_man_scan) === QR_CODE && !(await this.scanCheck.scanQRcode(task))) return;
    await this.recorder.record(task, result);
  }

  needsPicture(task: WoTask): boolean {
    return needsPicture(task, this.execution.wo.type_code, this.basicCtrl);
  }

  /** A reading, a tag, a choice, a photo or a remark comes before the result. */
  private demandsScreen(task: WoTask): boolean {
    const { wo_task_man_scan, mp_task_ff_clickable, req_remarks } = task;
    const demands = [mp_task_ff_clickable, req_remarks].some((demand) => Number(demand) === 1);
    return demands || this.needsPicture(task) || hasParameter(task) || Number(wo_task_man_scan) > QR_CODE;
  }
}
