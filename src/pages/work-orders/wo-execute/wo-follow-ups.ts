import { Component, inject } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { RIGHTS, WORKFLOWS } from '../../../providers/records/site-config';
import { WorkOrderExecution } from './execution';

/** Starts a request or a work order that follows this one. */
@Component({
  selector: 'wo-follow-ups',
  imports: [SCREEN_PARTS],
  template: `
    @if (ur_01 > 1 || wf_05 > 0) {
      <ion-list class="block">
        @if (ur_01 > 1) {
          <ion-item button [detail]="false" (click)="createRequest()">
            <ion-icon slot="start" name="add" color="primary" aria-hidden="true" />
            <ion-label color="primary">{{ 'CREATE_FOLLOW_UP_REQUEST' | translate }}</ion-label>
          </ion-item>
        }
        @if (wf_05 > 0) {
          <ion-item button [detail]="false" (click)="createFollowWO()">
            <ion-icon slot="start" name="add" color="primary" aria-hidden="true" />
            <ion-label color="primary">{{ 'CREATE_FOLLOW_UP_WORK_ORDER' | translate }}</ion-label>
          </ion-item>
        }
      </ion-list>
    }
  `,
})
export class WorkOrderFollowUps {
  private readonly execution = inject(WorkOrderExecution);
  private readonly navigation = inject(Navigation);
  private readonly dialogCtrl = inject(DialogProvider);
  protected readonly ur_01 = inject(AuthProvider).getUserRight(RIGHTS.requests);
  protected readonly wf_05 = inject(AuthProvider).getWorkflow(WORKFLOWS.create_work_orders);

  async createRequest(): Promise<void> {
    if (!(await this.dialogCtrl.stdConfirm('CONFIRM', 'WANT_TO_CREATE_FOLLOW_UP_REQUEST', 'OK', 'CANCEL'))) return;
    const { wo_id, wo_name, asset_code, asset_name } = this.execution.wo;
    await this.navigation.push('MrCreatePage', {
      asset: { asset_code, asset_name },
      mr_previous_wo_id: wo_id,
      mr_description: this.dialogCtrl.text('REQUEST_CREATED_FROM_WO', { wo_id: `${wo_id} ${wo_name}` }),
    });
  }

  async createFollowWO(): Promise<void> {
    if (!(await this.dialogCtrl.stdConfirm('CONFIRM', 'WANT_TO_CREATE_FOLLOW_UP_WO', 'OK', 'CANCEL'))) return;
    const { wo_id, asset_code, asset_name } = this.execution.wo;
    await this.navigation.push('WoCreatePage', { asset_code, asset_name, wo_previous_wo_id: wo_id });
  }
}
