import { inject, Injectable } from '@angular/core';
import { Action } from '../../../providers/action';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { TaskProvider } from '../../../providers/offline/task-provider';
import { ScanCheck } from '../tasks/scan-check';
import { FINISHED, ON_GOING, ON_HOLD } from '../work-order-status';
import { WorkOrderExecution } from './execution';
import { FeedbackRecorder } from './feedback-recorder';
import {
  failureUnexplained,
  fieldsEmpty,
  nobodyWorked,
  notStarted,
  permitMissing,
  permitOpen,
  photoMissing,
  proceduresOpen,
  signatureMissing,
  tasksOpen,
} from './obstacles';
import { Procedures } from './procedures';
import { hasHours } from './worked-hours';
import { WorkedTime } from './worked-time';

const QUESTIONS: Record<number, string> = {
  [ON_HOLD]: 'SURE_ON_HOLD_WO',
  [ON_GOING]: 'SURE_START_WO',
  [FINISHED]: 'SURE_FINISH_WO',
};

/** Starts, holds and finishes the work: what keeps it from that, what is asked first, and what follows. */
@Injectable()
export class StatusChange {
  private readonly execution = inject(WorkOrderExecution);
  private readonly feedback = inject(FeedbackRecorder);
  private readonly procedures = inject(Procedures);
  private readonly workedTime = inject(WorkedTime);
  private readonly taskCtrl = inject(TaskProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly scanCheck = inject(ScanCheck);
  private readonly changing = new Action();
  /** The last status that the user has asked for. */
  private wanted?: number;

  get busy(): boolean {
    return this.changing.busy;
  }

  get isFinishing(): boolean {
    return this.busy && this.wanted === FINISHED;
  }

  /** The user asks for a status. */
  async updateWOstatus(status: number): Promise<void> {
    await this.changing.run(async () => {
      if (await this.isWanted(status)) await this.change(status);
    });
  }

  /** The user has been asked already. */
  async changeWOstatus(status: number): Promise<void> {
    await this.changing.run(() => this.change(status));
  }

  /** Where the site tells one reason to wait from another, the user names his. */
  async setOnHold(): Promise<void> {
    if (!this.execution.config.config_62) return this.updateWOstatus(ON_HOLD);
    const choice = await this.navigation.openModal('ModalWoStatusPage');
    if (choice) await this.updateWOstatus(choice.wo_status);
  }

  /** The work is done; procedures may follow it, and with them the screen stays. */
  async leaveFinished(sops: unknown[] = []): Promise<void> {
    const question = 'WO_P.DIALOG.DO_YOU_WANT_CREATE_SOP';
    if (!this.execution.isOnTop) return;
    if (sops.length && (await this.dialogCtrl.stdConfirm('CONFIRM', question, 'OK', 'CANCEL'))) {
      await this.procedures.newSop(1);
    } else {
      await this.execution.close();
    }
  }

  private async isWanted(status: number): Promise<boolean> {
    const { execution } = this;
    if (status === ON_GOING && (await execution.stoppedBy(proceduresOpen))) return false;
    if (status === FINISHED && (await execution.stoppedBy(photoMissing))) return false;
    if (await execution.stoppedBy(fieldsEmpty)) return false;
    if (status === ON_GOING && this.startsWithScan) return this.scanAsset();
    const isFinish = status === FINISHED;
    if (isFinish && (await execution.stoppedBy(nobodyWorked, notStarted, failureUnexplained, tasksOpen))) return false;
    const lacksHours = isFinish && execution.config.config_35 && !execution.employees.every(hasHours);
    const question = lacksHours ? 'WO_P.DIALOG.PEOPLE_WORK_HOUR_NOT_FILLED' : (QUESTIONS[status] ?? 'ARE_YOU_SURE');
    return this.dialogCtrl.stdConfirm('CONFIRM', question, 'OK', 'CANCEL');
  }

  private async change(status: number): Promise<void> {
    const { execution, taskCtrl, dialogCtrl } = this;
    if (status >= ON_GOING && (await execution.stoppedBy(permitOpen))) return;
    if (status === ON_GOING && (await execution.stoppedBy(permitMissing, signatureMissing))) return;

    this.wanted = status;
    const check = taskCtrl.countOnEntries(execution.wo_id);
    // The screen closes with the finish.
    if (status === FINISHED) await this.feedback.saveNew();
    const late = () => {
      const isDue = status === ON_GOING && execution.isOnGoing && !this.workedTime.isRunning;
      if (isDue) void this.workedTime.addMyselfStart();
    };
    const reply = await taskCtrl.updateStatus(execution.wo_id, status, late, check);
    if (!reply) {
      if (taskCtrl.nbToSync() === 1) taskCtrl.tellNoNetwork();
      return;
    }
    if (status === FINISHED) return this.leaveFinished(reply.data.sops);
    if (status === ON_GOING) void this.workedTime.addMyselfStart();
    void dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
  }

  private get startsWithScan(): boolean {
    const { wo, config } = this.execution;
    const { type_type, asset_nature } = wo;
    switch (config.config_45) {
      case '1':
        return type_type === 'CORR';
      case '2':
        return true;
      case '3':
        return type_type === 'PREV';
      case '4':
        return type_type === 'CORR' && Number(asset_nature) !== 5;
      default:
        return false;
    }
  }

  private scanAsset(): Promise<boolean> {
    const { asset_code } = this.execution.wo;
    return this.scanCheck.scanFor(asset_code, `${this.dialogCtrl.text('SCAN_QR_CODE_ASSET')} ${asset_code}`);
  }
}
