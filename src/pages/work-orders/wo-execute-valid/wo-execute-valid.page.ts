import { Component, inject } from '@angular/core';
import { RecordHead } from '../../../components/record-head';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { DialogProvider } from '../../../providers/dialog-provider';
import { EamServer } from '../../../providers/server/eam-server';
import { TaskProvider } from '../../../providers/offline/task-provider';
import { WORK_ORDERS_API } from '../../../providers/records/work-order-paths';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    WoExecuteValidPage: Opening<Params>;
  }
}

interface Params {
  wo_id: number;
  wo_name: string;
  asset_code: string;
  asset_name: string;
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
  private readonly taskCtrl = inject(TaskProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  protected readonly params = pageParams<'WoExecuteValidPage'>();
  protected readonly heading = `${this.params.wo_id} ${this.params.wo_name}`;

  readonly saving = new Action();
  readonly level = Number(this.params.id);
  wo_valid_remarks = '';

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
      if (!(await this.dialogCtrl.stdConfirm('CONFIRM', 'ARE_YOU_SURE', 'OK', 'CANCEL'))) return;
      const { wo_id } = this.params;
      const path = `${WORK_ORDERS_API}/${wo_id}/${verdict}/${this.level}`;
      await this.taskCtrl.inOrder(wo_id, () => this.server.post(path, body));
      void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
      await this.navigation.closePage(this);
    });
  }
}
