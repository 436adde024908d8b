import { inject, Injectable } from '@angular/core';
import { Action } from '../../../providers/action';
import { DialogProvider } from '../../../providers/dialog-provider';
import { EamServer, MOBILE } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { WorkOrderExecution } from './execution';

/** Releases the procedures that go with a work order. */
@Injectable()
export class Procedures {
  private readonly server = inject(EamServer);
  private readonly navigation = inject(Navigation);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly execution = inject(WorkOrderExecution);

  readonly releasing = new Action();

  /** Lets the user choose one; `after_sop` 1 offers those that follow the work. */
  async newSop(after_sop: 0 | 1): Promise<void> {
    const { execution } = this;
    const { wo_id, wo } = execution;
    await this.releasing.run(async () => {
      const params = { asset_code: wo.asset_code, after_sop };
      const body = { immediate_realease: 1, wo_previous_wo_id: wo_id };
      const isReleased = await execution.change({
        about: () => execution.sop_wos.map((released) => Number(released.wo_id)),
        ask: () => this.navigation.openModal('WoAssetSopPage', params),
        send: ({ mp_code }) =>
          this.server.post(`${MOBILE}/engineering/mp/${encodeURIComponent(mp_code)}/release/`, body),
      });
      if (isReleased) void this.dialogCtrl.stdAlert('ALERT', 'SUCCESSFUL', 'CLOSE');
    });
  }
}
