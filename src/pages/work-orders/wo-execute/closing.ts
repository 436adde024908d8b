import { inject, Injectable } from '@angular/core';
import { Action } from '../../../providers/action';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Data, EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { sameValue } from '../../../providers/same-value';
import { WORK_ORDERS, WORK_ORDERS_API } from '../../../providers/records/work-order-paths';
import { TIMEOUT } from '../../../providers/offline/queue-requests';
import { WORKFLOWS } from '../../../providers/records/site-config';
import { hasTaken, Verdict, verdictOf } from '../confirmation/confirmation';
import { CANCELLED } from '../work-order-status';
import { WorkOrderExecution } from './execution';
import { FeedbackRecorder } from './feedback-recorder';
import { failureUnexplained, tasksOpen } from './obstacles';

/** Who confirms a work order, by its family of types. */
const CONFIRMING_WORKFLOWS = { CORR: 10, PREV: 9, IMP: 21 };

/** Confirms, archives or cancels a work order. All of it needs the network. */
@Injectable()
export class Closing {
  private readonly execution = inject(WorkOrderExecution);
  private readonly feedback = inject(FeedbackRecorder);
  private readonly auth = inject(AuthProvider);
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly closing = new Action();

  readonly canCancel = this.auth.getWorkflow(WORKFLOWS.cancel_work_orders) > 0;

  get isArchiving(): boolean {
    return this.closing.busy;
  }

  get canConfirm(): boolean {
    const { wo, isFinished } = this.execution;
    const { type_type } = wo;
    return isFinished && type_type !== '' && this.auth.getWorkflow(CONFIRMING_WORKFLOWS[type_type]) > 0;
  }

  get canArchive(): boolean {
    const { wo, min_status_archive } = this.execution;
    return wo.wo_status >= min_status_archive && this.auth.getWorkflow(WORKFLOWS.archive_work_orders) > 0;
  }

  /** What finished work waits for, as far as the user can do it. */
  get next(): 'confirm' | 'archive' | undefined {
    if (this.canConfirm && !Number(this.execution.wo.wo_confirmation)) return 'confirm';
    return this.canArchive ? 'archive' : undefined;
  }

  async openModalConfirm(): Promise<void> {
    const { execution } = this;
    if (await execution.stoppedBy(tasksOpen)) return;
    const confirm = async (send: () => Promise<unknown>, verdict: Verdict) => {
      await this.feedback.saveNew();
      return execution.change({
        about: verdictOf,
        send,
        hasArrived: (now, before) => hasTaken(verdict, now.wo, before.wo),
      });
    };
    const params = { ...execution.wo, standing: () => execution.wo, confirm };
    if (await this.navigation.openModal('ModalWoConfirmPage', params)) await execution.close();
  }

  async archiveWO(): Promise<void> {
    const { execution, dialogCtrl } = this;
    await this.closing.run(async () => {
      if (await execution.stoppedBy(failureUnexplained, tasksOpen)) return;
      const [title, question] = sameValue(execution.wo.wo_confirmation, 1)
        ? ['ALERT', 'CONFIRMATION_BAD_SURE_ARCHIVE']
        : ['CONFIRM', 'ARE_YOU_SURE'];
      const path = `${WORK_ORDERS}/${execution.wo_id}`;
      const options = { query: { action: 'archive' }, timeout: TIMEOUT };
      const isArchived = await execution.change({
        about: verdictOf,
        ask: () => this.answered(dialogCtrl.stdConfirm(title, question, 'OK', 'CANCEL')),
        send: () => dialogCtrl.whileLoading(this.server.delete(path, options)),
      });
      if (isArchived) await this.close();
    });
  }

  async cancelWO(): Promise<void> {
    const { dialogCtrl } = this;
    await this.closing.run(async () => {
      const path = `${WORK_ORDERS_API}/${this.execution.wo_id}`;
      let isOld = false;
      const isCancelled = await this.execution.change({
        about: verdictOf,
        ask: () => this.answered(this.askReason()),
        send: async (description) => {
          const body = { field: 'wo_status', value: CANCELLED, description };
          const request = this.server.patch<Data<{ apiVersion?: string }>>(path, body, { timeout: TIMEOUT });
          // An older server takes the request and does nothing.
          isOld = !(await dialogCtrl.whileLoading(request)).data?.apiVersion;
        },
      });
      if (isOld) await dialogCtrl.stdAlert('ALERT', 'METHOD_NOT_ALLOWED', 'CLOSE');
      else if (isCancelled) await this.close();
    });
  }

  /** The screen closes with the step: what is typed goes before it. */
  private async answered<Answer>(question: Promise<Answer>): Promise<Answer> {
    const answer = await question;
    if (answer) await this.feedback.saveNew();
    return answer;
  }

  private async askReason(): Promise<string | undefined> {
    const answer = await this.dialogCtrl.stdPrompt('CANCELLATION', 'INPUT_REASON_CANCEL', 'OK', 'CLOSE');
    if (!answer || answer.inputted_text.trim()) return answer ? answer.inputted_text : undefined;
    await this.dialogCtrl.stdAlert('ALERT', 'SORRY_NO_REASON', 'CLOSE');
    return undefined;
  }

  private async close(): Promise<void> {
    void this.dialogCtrl.presentToast('SUCCESSFULLY_SAVED');
    await this.execution.close();
  }
}
