import { inject, Injectable } from '@angular/core';
import type { SignaturePad } from '../../../components/signature-pad/signature-pad';
import { Action } from '../../../providers/action';
import { DialogProvider } from '../../../providers/dialog-provider';
import type { SignatureEntry } from '../../../providers/offline/entries';
import { QueueRequests } from '../../../providers/offline/queue-requests';
import { EditRequest, TaskProvider } from '../../../providers/offline/task-provider';
import { WorkOrderExecution } from './execution';
import { FeedbackRecorder } from './feedback-recorder';
import {
  downtimeMissing,
  failureUnexplained,
  feedbackMissing,
  lossesMissing,
  nobodyWorked,
  notStarted,
  permitOpen,
  photoMissing,
  signatureMissing,
  tasksOpen,
} from './obstacles';
import { StatusChange } from './status-change';
import { hasHours } from './worked-hours';

/** The signatures that allow the work and accept it. */
@Injectable()
export class Signatures {
  private readonly execution = inject(WorkOrderExecution);
  private readonly feedback = inject(FeedbackRecorder);
  private readonly statusChange = inject(StatusChange);
  private readonly taskCtrl = inject(TaskProvider);
  private readonly requests = inject(QueueRequests);
  private readonly dialogCtrl = inject(DialogProvider);

  readonly saving = new Action();

  /** Where the acceptance is signed. */
  acceptancePad?: Pick<SignaturePad, 'isEmpty' | 'expand' | 'toPicture'>;

  async authorizationSave(data_URI: string): Promise<void> {
    await this.saving.run(() => this.save(1, data_URI));
  }

  /** Finishes work that somebody has to accept. */
  async acceptanceSave(): Promise<void> {
    await this.saving.run(async () => {
      const { execution, dialogCtrl } = this;
      const isStopped = await execution.stoppedBy(
        photoMissing,
        notStarted,
        signatureMissing,
        feedbackMissing,
        permitOpen,
        downtimeMissing,
        lossesMissing,
        failureUnexplained,
        tasksOpen,
      );
      if (isStopped) return;
      const data_URI = await this.signed();
      if (!data_URI) return;
      const hoursMissing = !execution.employees.every(hasHours);
      const question = hoursMissing ? 'WO_P.DIALOG.PEOPLE_WORK_HOUR_NOT_FILLED' : 'SURE_FINISH_WO';
      if (!(await dialogCtrl.stdConfirm('CONFIRM', question, 'OK', 'CANCEL'))) return;
      if (!(await execution.stoppedBy(nobodyWorked))) await this.finishWoAcceptance(data_URI);
    });
  }

  private async finishWoAcceptance(data_URI: string): Promise<void> {
    const check = this.taskCtrl.countOnEntries(this.execution.wo_id);
    await this.feedback.saveNew();
    const request: EditRequest = (kept, now) => {
      check();
      return this.requests.edit(kept, now);
    };
    await this.statusChange.leaveFinished(await this.save(2, data_URI, request));
  }

  /** What is on the pad; an empty one asks for the signature on the whole screen. */
  private async signed(): Promise<string | undefined> {
    const pad = this.acceptancePad;
    if (pad?.isEmpty) await pad.expand();
    return pad?.isEmpty ? undefined : pad?.toPicture();
  }

  /** Without network the signature waits, in the user's name. */
  private async save(
    type: SignatureEntry['type'],
    data_URI: string,
    request?: EditRequest,
  ): Promise<unknown[] | undefined> {
    const { wo, wo_id } = this.execution;
    const reply = await this.taskCtrl.saveEdit({ type, data_URI, wo_id, asset_id: wo.wo_asset_id }, request);
    return reply?.data.sops;
  }
}
