import { DecimalPipe } from '@angular/common';
import { Component, inject } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { AttachmentList } from '../../components/attachments/attachment-list';
import { LoadedRecord } from '../../components/load-state/loaded-record';
import { RecordHead } from '../../components/record-head';
import { SCREEN_PARTS } from '../../components/screen-parts';
import { freefieldRows, ValueRow } from '../../components/value-rows';
import { Action } from '../../providers/action';
import { AuthProvider } from '../../providers/session/auth-provider';
import { BasicDataProvider } from '../../providers/records/basic-data-provider';
import { DialogProvider } from '../../providers/dialog-provider';
import { Data, EamServer } from '../../providers/server/eam-server';
import { Navigation } from '../../providers/navigation/navigation';
import { pageParams } from '../../providers/navigation/open-page';
import { isNoTime } from '../../providers/server/server-time';
import { TASK_RESULTS, type WoTask } from '../../providers/records/work-order-task';
import { FAILURE_LEVELS } from './failure/failure-levels';
import { HISTORY, HistoryBundle, HistoryWorkOrder } from './history-work-order';
import { LinkedWorkOrders } from './linked-work-orders';
import { TaskGroupHeading } from './tasks/task-group-heading';
import { TaskLabel } from './tasks/task-label';
import { RecordSection } from '../../components/record-section/record-section';
import { WorkOrderPrinter } from './work-order-printer';
import { FeedbackPipe } from './feedback.pipe';
import { CONFIG, WORKFLOWS } from '../../providers/records/site-config';

/** Not every work order has them all. */
const NO_LISTS: Required<Omit<HistoryBundle, 'item'>> = {
  tasks: [],
  employees: [],
  spare_parts: [],
  attachments: [],
  son_wos: [],
  prev_wos: [],
};

/** The whole screen of a closed work order, to read: what was asked, what was done, and by whom. */
@Component({
  selector: 'closed-work-order',
  imports: [
    SCREEN_PARTS,
    FeedbackPipe,
    AttachmentList,
    DecimalPipe,
    IonBadge,
    LinkedWorkOrders,
    RecordHead,
    TaskGroupHeading,
    TaskLabel,
    RecordSection,
  ],
  templateUrl: './closed-work-order.html',
  styleUrl: './closed-work-order.css',
})
export class ClosedWorkOrder {
  private readonly auth = inject(AuthProvider);
  private readonly server = inject(EamServer);
  private readonly navigation = inject(Navigation);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly basicCtrl = inject(BasicDataProvider);
  private readonly printer = inject(WorkOrderPrinter);
  private readonly params = pageParams<'WoHistoryPage'>();
  readonly printing = new Action();

  /** Until the work order is there, the opener's row names it. */
  readonly wo_id = Number(this.params.wo_id ?? this.params.id);
  readonly wo_name = (this.params.wo_id == null ? this.params.name : this.params.wo_name) ?? '';
  readonly record = new LoadedRecord(async () => {
    const { data } = await this.server.get<Data<HistoryBundle>>(`${HISTORY}/${this.wo_id}`);
    return { ...NO_LISTS, ...data };
  });
  shownGroup = -1;

  readonly wf_05 = this.auth.getWorkflow(WORKFLOWS.create_work_orders);
  /** Whether each level of the failure analysis has a remark. */
  readonly comments = this.basicCtrl
    .config(CONFIG.failure_remarks)
    .split(',')
    .map((flag) => Number(flag) > 0);
  readonly hasErrorMessage = ['2', '3'].includes(this.basicCtrl.config(CONFIG.failure_details));
  readonly canPrint = !['', '0'].includes(this.basicCtrl.config(CONFIG.print_work_orders));

  protected readonly levels = FAILURE_LEVELS;
  protected readonly RESULTS = TASK_RESULTS;
  protected readonly isNoTime = isNoTime;

  constructor() {
    void this.record.load();
  }

  toggleGroup(index: number): void {
    this.shownGroup = this.shownGroup === index ? -1 : index;
  }

  openTask({ wo_task_id }: WoTask): void {
    if (wo_task_id != null) void this.navigation.openModal('WoHistoryTaskPage', { wo_task_id });
  }

  openErrorMessage({ wo_error_message_id }: HistoryWorkOrder): void {
    const id = Number(wo_error_message_id);
    if (id) void this.navigation.push('EngErrorMessageViewPage', { id });
  }

  async createFollowWO({ wo_id, asset_code, asset_name }: HistoryWorkOrder): Promise<void> {
    if (!(await this.dialogCtrl.stdConfirm('CONFIRM', 'WANT_TO_CREATE_FOLLOW_UP_WO', 'OK', 'CANCEL'))) return;
    await this.navigation.push('WoCreatePage', { asset_code, asset_name, wo_previous_wo_id: wo_id });
  }

  print(wo: HistoryWorkOrder): void {
    void this.printing.run(() => this.printer.print(wo));
  }

  protected information(wo: HistoryWorkOrder): ValueRow[] {
    return [
      ['LOCATION', wo.location_code, wo.location_name],
      ['TYPE', wo.wo_type_code, wo.wo_type_name],
      ['SPECIALITY', wo.wo_speciality_code, wo.wo_speciality_name],
      ['PRIORITY', wo.wo_priority_code, wo.wo_priority_name],
      ['FAILURE_TIME', this.auth.convertTime(wo.wo_failure_time)],
      ['SCHEDULE_TIME', this.auth.convertTime(wo.wo_schedule_time)],
      ['TARGET_TIME', this.auth.convertTime(wo.wo_target_time)],
      ['FINISH_TIME', this.auth.convertTime(wo.wo_finish_time)],
      ['REQUESTER', wo.mr_requester],
      ['RESPONSIBLE', wo.wo_responsible_code, wo.wo_responsible_name],
    ];
  }

  protected more(wo: HistoryWorkOrder): ValueRow[] {
    const { basicCtrl } = this;
    const losses = basicCtrl.config(CONFIG.losses_name) || 'PRODUCTION_LOSSES';
    return [
      ...freefieldRows(basicCtrl.getFreefields('wo'), wo),
      ['DOWNTIME', wo.wo_downtime],
      [losses, wo.wo_prod_losses, wo.wo_prod_losses && basicCtrl.config(CONFIG.losses_unit)],
    ];
  }
}
