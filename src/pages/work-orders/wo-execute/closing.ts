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
import { ARCHIVED, CANCELLED, CONFIRMED } from '../work-order-status';
import { WorkOrderExecution } from './execution';
import { failureUnexplained, tasksOpen } from './obstacles';

/** Who confirms a work order, by its family of types. */
const CONFIRMING_WORKFLOWS = { CORR: 10, PREV: 9, IMP: 21 };

/** Confirms, archives or cancels a work order. All of it needs the network. */
@Injectable()
export class Closing {
  private readonly execution = inject(WorkOrderExecution);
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
    const confirmed = await this.navigation.openModal('ModalWoConfirmPage', execution.wo);
    if (!confirmed) return;
    const { wo_ff_1, ...confirmation } = { ...confirmed, wo_confirmation: Number(confirmed.wo_confirmation) };
    execution.change({ ...confirmation, ...(!!wo_ff_1 && { wo_ff_1 }), wo_status: CONFIRMED });
    await execution.close();
  }

  async archiveWO(): Promise<void> {
    const { execution, dialogCtrl } = this;
    await this.closing.run(async () => {
      if (await execution.stoppedBy(failureUnexplained, tasksOpen)) return;
      const [title, question] = sameValue(execution.wo.wo_confirmation, 1)
        ? ['ALERT', 'CONFIRMATION_BAD_SURE_ARCHIVE']
        : ['CONFIRM', 'ARE_YOU_SURE'];
      if (!(await dialogCtrl.stdConfirm(title, question, 'OK', 'CANCEL'))) return;
      const path = `${WORK_ORDERS}/${execution.wo_id}`;
      await dialogCtrl.whileLoading(
        execution.write(() => this.server.delete(path, { query: { action: 'archive' }, timeout: TIMEOUT })),
      );
      await this.close(ARCHIVED);
    });
  }

  async cancelWO(): Promise<void> {
    const { dialogCtrl } = this;
    await this.closing.run(async () => {
      const answer = await dialogCtrl.stdPrompt('CANCELLATION', 'INPUT_REASON_CANCEL', 'OK', 'CLOSE');
      if (!answer) return;
      const description = answer.inputted_text;
      if (!description.trim()) return void (await dialogCtrl.stdAlert('ALERT', 'SORRY_NO_REASON', 'CLOSE'));
      const { wo_id } = this.execution;
      const body = { field: 'wo_status', value: CANCELLED, description };
      const request = this.execution.write(() =>
        this.server.patch<Data<{ apiVersion?: string }>>(`${WORK_ORDERS_API}/${wo_id}`, body, { timeout: TIMEOUT }),
      );
      // An older server takes the request and does nothing.
      const { data } = await dialogCtrl.whileLoading(request);
      if (data?.apiVersion) await this.close(CANCELLED);
      else await dialogCtrl.stdAlert('ALERT', 'METHOD_NOT_ALLOWED', 'CLOSE');
    });
  }

  private async close(status: number): Promise<void> {
    void this.dialogCtrl.presentToast('SUCCESSFULLY_SAVED');
    this.execution.change({ wo_status: status });
    await this.execution.close();
  }
}
