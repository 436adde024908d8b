import { Component, inject } from '@angular/core';
import { RecordHead } from '../../../components/record-head';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { DialogProvider } from '../../../providers/dialog-provider';
import { EamServer } from '../../../providers/server/eam-server';
import { WORK_ORDERS_API } from '../../../providers/records/work-order-paths';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import { LoadedWorkOrder } from '../loaded-work-order';
import type { WorkOrder, WorkOrderBundle } from '../work-order';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    WoExecuteValidPage: Opening<Params>;
  }
}

interface Params {
  /** As it shows. */
  wo: WorkOrder;
  /** The level of the validation, 1 or 2. */
  id: number;
}

/** Validates finished work, or gives it back with a reason. */
@Component({
  selector: 'page-wo-execute-valid',
  imports: [SCREEN_PARTS, RecordHead],
  templateUrl: './wo-execute-valid.page.html',
})
export class WoExecuteValidPage {
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  protected readonly params = pageParams<'WoExecuteValidPage'>();
  protected readonly record = new LoadedWorkOrder<Pick<WorkOrderBundle, 'wo'>>(this.params.wo.wo_id);

  readonly saving = new Action();
  readonly level = Number(this.params.id);
  wo_valid_remarks = '';

  constructor() {
    this.record.value = { wo: this.params.wo };
  }

  protected get wo(): WorkOrder {
    return this.record.value?.wo ?? this.params.wo;
  }

  /** By whom, when and with what remark: who validates once more takes its place. */
  protected validationOf(wo: WorkOrder): (string | null)[] {
    if (this.level === 2) return [wo.wo_valid2_by, wo.wo_valid2_time, wo.wo_valid2_remarks];
    return [wo.wo_valid1_by, wo.wo_valid1_time, wo.wo_valid1_remarks];
  }

  validWo(): Promise<void> {
    return this.send('valid', { wo_valid_remarks: this.wo_valid_remarks });
  }

  async changeToStatus(wo_status: number): Promise<void> {
    const wo_feedback = this.wo_valid_remarks;
    if (wo_feedback.trim()) await this.send('return', { wo_status, wo_feedback });
    else await this.dialogCtrl.stdAlert('ALERT', 'SORRY_NO_REASON', 'CLOSE');
  }

  private async send(verdict: 'valid' | 'return', body: object): Promise<void> {
    await this.saving.run(async () => {
      const path = `${WORK_ORDERS_API}/${this.params.wo.wo_id}/${verdict}/${this.level}`;
      const isDone = await this.record.change({
        about: ({ wo }) => [Number(wo.wo_status), ...this.validationOf(wo)],
        ask: () => this.dialogCtrl.stdConfirm('CONFIRM', 'ARE_YOU_SURE', 'OK', 'CANCEL'),
        send: () => this.server.post(path, body),
      });
      if (!isDone) return;
      void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
      await this.navigation.closePage(this);
    });
  }
}
