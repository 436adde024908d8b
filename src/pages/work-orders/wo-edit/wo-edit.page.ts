import { Component, inject } from '@angular/core';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { DateField } from '../../../components/date-field/date-field';
import { PickerRow } from '../../../components/picker-row/picker-row';
import { LoadedForm } from '../../../components/load-state/loaded-form';
import { RichText } from '../../../components/rich-text/rich-text';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import type { CodeName } from '../../../providers/records/code-name';
import { DataServiceProvider } from '../../../providers/server/data-service-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import { ChangedMeanwhile, refusedWith } from '../../../providers/server/request-failure';
import { isNoTime } from '../../../providers/server/server-time';
import { TaskProvider } from '../../../providers/offline/task-provider';
import { WORK_ORDERS } from '../../../providers/records/work-order-paths';
import type { TaskGroup } from '../../../providers/records/work-order-task';
import { isDone } from '../tasks/task-result';
import { WorkOrderCodeRow } from '../codes/wo-code-row';
import { WORK_ORDER_STATUSES } from '../work-order-status';
import { editable, EditableWorkOrder, edited } from './editable-work-order';
import type { Opening } from '../../../providers/navigation/pages';
import { CONFIG, isSwitchedOn } from '../../../providers/records/site-config';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    WoEditPage: Opening<{ wo_id: number }>;
  }
}

/** Changes the planning of a work order. Works with network only. */
@Component({
  selector: 'page-wo-edit',
  imports: [SCREEN_PARTS, DateField, IonSelect, IonSelectOption, PickerRow, RichText, WorkOrderCodeRow],
  templateUrl: './wo-edit.page.html',
})
export class WoEditPage {
  private readonly auth = inject(AuthProvider);
  private readonly basicCtrl = inject(BasicDataProvider);
  private readonly dataService = inject(DataServiceProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly server = inject(EamServer);
  private readonly taskCtrl = inject(TaskProvider);

  readonly wo_id = pageParams<'WoEditPage'>().wo_id;
  private readonly path = `${WORK_ORDERS}/${this.wo_id}`;
  readonly record = new LoadedForm<EditableWorkOrder>(
    async () => {
      // What was done here belongs into the form; without the network there will be none.
      await this.taskCtrl.inOrder(this.wo_id, async () => undefined).catch(() => undefined);
      const reply = await this.server
        .get<{ wo: EditableWorkOrder; tasks: TaskGroup[] }>(`${this.path}?edit`)
        .catch((failure: unknown) => this.closeIfGone(failure));
      this.tasks = reply.tasks ?? [];
      this.current_status = Number(reply.wo.wo_status);
      return editable(reply.wo, this.basicCtrl.basic_data);
    },
    () => `work order ${this.wo_id}`,
  );
  private tasks: TaskGroup[] = [];
  /** As the server has it. */
  private current_status = 0;

  readonly statuses = WORK_ORDER_STATUSES.slice(0, 8);
  private readonly tasks_to_be_filled = Number(this.basicCtrl.config(CONFIG.tasks_required)) === 1;
  readonly responsible_req = Number(this.basicCtrl.config(CONFIG.responsible_required)) === 1;
  readonly currency = this.basicCtrl.config(CONFIG.currency);
  /** Whether start and finish, and the status, can be changed. */
  readonly conf_58 = this.isAllowed(CONFIG.edit_work_times, false);
  readonly conf_59 = this.isAllowed(CONFIG.edit_work_status, true);

  readonly saving = new Action();
  protected readonly isNoTime = isNoTime;

  constructor() {
    void this.record.load();
  }

  get isValid(): boolean {
    const wo = this.record.value?.value;
    return Boolean(
      wo?.wo_name &&
      wo.wo_external_cost !== '' &&
      wo.wo_external_cost != null &&
      !this.finishMissing &&
      (wo.wo_responsible_id || !this.responsible_req),
    );
  }

  get finishMissing(): boolean {
    const wo = this.record.value?.value;
    return this.conf_58 && !!wo && Number(wo.wo_status) > 5 && isNoTime(wo.wo_finish_time);
  }

  setNamed(field: 'responsible' | 'cost_center', { id, code, name }: CodeName): void {
    Object.assign(this.record.value!.value, { [`wo_${field}_id`]: id, [`wo_${field}`]: `${code} ${name}` });
  }

  async updateWO(): Promise<void> {
    const draft = this.record.value;
    if (!draft || !this.isValid) return;
    await this.saving.run(async () => {
      const shown = draft.value.wo_status;
      await this.record.save(async (wo) => {
        // Somebody may have finished the work meanwhile: that is no choice of this form.
        const obstacle = wo.wo_status === shown && this.obstacle(wo);
        if (obstacle) {
          draft.value.wo_status = this.current_status;
          throw new ChangedMeanwhile(obstacle);
        }
        await this.taskCtrl.inOrder(this.wo_id, () => this.server.put(this.path, edited(wo)));
        this.current_status = wo.wo_status;
      });
      void this.dataService.clearGroup('searchWorkOrders');
      await this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
    });
  }

  private closeIfGone(failure: unknown): never {
    if (refusedWith(failure, 404)) {
      this.dialogCtrl.handle_error(failure);
      void this.navigation.closePage(this);
    }
    throw failure;
  }

  /** What still keeps the work order from the chosen status. */
  private obstacle({ wo_status, wo_finish_time, wo_confirmation }: EditableWorkOrder): string {
    if (wo_status < 6) return '';
    if (this.tasks_to_be_filled && !this.tasks.every(isDone)) return 'TASKS_NOT_FILLED';
    if (isNoTime(wo_finish_time)) return 'WO_P.DIALOG.NO_FINISH_TIME';
    return wo_status > 6 && Number(wo_confirmation) === 0 ? 'WO_P.DIALOG.NO_CONFIRMATION_YET' : '';
  }

  private isAllowed(config: number, otherwise: boolean): boolean {
    return isSwitchedOn(this.basicCtrl.config(config), this.auth.preferences.user.role, otherwise);
  }
}
