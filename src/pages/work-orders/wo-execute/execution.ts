import { inject, Injectable } from '@angular/core';
import { Subject } from 'rxjs';
import type { Attachment } from '../../../providers/attachment';
import { Action } from '../../../providers/action';
import { AuthProvider } from '../../../providers/auth-provider';
import { BasicDataProvider } from '../../../providers/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { EamServer, MOBILE } from '../../../providers/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { OpenPage } from '../../../providers/navigation/open-page';
import { isOffline, RequestFailure } from '../../../providers/request-failure';
import { isNoTime } from '../../../providers/server-time';
import { TaskProvider } from '../../../providers/task-provider';
import type { TaskGroup } from '../../../providers/work-order-task';
import {
  blankWorkOrder,
  DocumentLine,
  EmployeeLine,
  LinkedWorkOrder,
  PermitLine,
  SignatureRecord,
  SopOrderLine,
  SopPlanLine,
  SparePartLine,
  StoredWorkOrder,
  WorkOrderBundle,
} from '../work-order';
import { WorkOrderCopies } from '../work-order-copies';
import type { WorkOrderHandBack } from '../work-order-list-item';
import { FINISHED, ON_GOING } from '../work-order-status';
import { ExecutionConfig, readExecutionConfig } from './execution-config';
import { FeedbackRecorder } from './feedback-recorder';
import { type Obstacle, tasksOpen } from './obstacles';
import { layWaitingEdits } from './waiting-edits';

/** In bad reception nothing ever answers: where the device holds the records, they serve after this time. */
const PATIENCE = 5_000;

/** What a list passes; the lists know a work order's id by the one name, its own screens by the other. */
interface Params {
  wo_id?: number;
  id?: number;
}

/**
 * The work order on the execution screen. The screen's sections share it: each shows its part of the records, and
 * changes them in place when the server, or without network the queue, has taken the change.
 */
@Injectable()
export class WorkOrderExecution {
  private readonly server = inject(EamServer);
  private readonly copies = inject(WorkOrderCopies);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly basicCtrl = inject(BasicDataProvider);
  private readonly auth = inject(AuthProvider);
  private readonly taskCtrl = inject(TaskProvider);
  private readonly feedback = inject(FeedbackRecorder);
  private readonly page = inject(OpenPage);
  private readonly loading = new Action();

  /** The id is kept from the opening: the opener's record may change under the screen. */
  readonly wo_id = Number((this.page.params as Params).wo_id ?? (this.page.params as Params).id);

  wo = blankWorkOrder(this.wo_id);
  tasks: TaskGroup[] = [];
  attachments: Attachment[] = [];
  spare_parts: SparePartLine[] = [];
  employees: EmployeeLine[] = [];
  authorization: SignatureRecord = unsigned();
  acceptance: SignatureRecord = unsigned();
  permits: PermitLine[] = [];
  documents: DocumentLine[] = [];
  sop_plans: SopPlanLine[] = [];
  sop_wos: SopOrderLine[] = [];
  son_wos: LinkedWorkOrder[] = [];
  prev_wos: LinkedWorkOrder[] = [];
  have_nfc = false;
  trainings_ok = true;

  /** No action works before a record is there, and nothing of a blank one is handed to the list. */
  loaded = false;
  /** The stored copy shows. */
  wo_offline = false;
  private expires?: number;
  /** Another screen has come in its place: what still arrives would mix with the tasks that show there. */
  private isLeft = false;

  config!: ExecutionConfig;
  readonly freefields = this.basicCtrl.getFreefields('wo');
  readonly mayWork = this.auth.getUserRight(42) > 1;

  /** The user has been told that tasks are open, and has to see which. */
  readonly unfinished = new Subject<void>();

  /** Loads the work order, without network from the copy on the device. */
  async display_wo(): Promise<void> {
    // Another work order may have been opened above this one.
    this.shareTasks();
    this.isLeft = false;
    await this.loading.run(
      async () => {
        this.config ??= await readExecutionConfig(this.basicCtrl, this.auth.preferences.user.role);
        const copy = await this.copies.get(this.wo_id);
        const path = `${MOBILE}/maintenance/work_orders/${this.wo_id}`;
        try {
          const timeout = copy || this.loaded ? PATIENCE : undefined;
          const bundle = await this.server.get<WorkOrderBundle>(path, { timeout });
          if (this.isLeft) return;
          this.wo_offline = false;
          this.display_wo_loaded(bundle);
        } catch (failure) {
          if (!this.isLeft) await this.loadCopy(failure, copy);
        }
      },
      this.loaded ? 'LOADING' : undefined,
    );
  }

  leave(): void {
    void this.keepCopy();
    this.isLeft = true;
  }

  get isLoading(): boolean {
    return this.loading.busy;
  }

  /** No other screen lies over this one, which loads anew when it comes back. */
  get isOnTop(): boolean {
    return this.navigation.top === this.page;
  }

  get isOnGoing(): boolean {
    return this.wo.wo_status === ON_GOING;
  }

  get isFinished(): boolean {
    return this.wo.wo_status >= FINISHED;
  }

  /** Permits that are still on their way, and those that allow the work. */
  get nb_permit_open(): number {
    return this.permits.filter(({ permit_status }) => [0, 1, 2, 5].includes(Number(permit_status))).length;
  }

  get nb_permit_finished(): number {
    return this.permits.filter(({ permit_status }) => Number(permit_status) === 6).length;
  }

  /** Whether somebody has to sign for the finished work. */
  get needsAcceptance(): boolean {
    if (this.wo.type_type === 'CORR') return this.config.cm_to_be_accepted;
    return this.config.config_01 !== '0';
  }

  /** Who signs here without network, in the server's manner. */
  get user(): string {
    const { code, name } = this.auth.preferences.user;
    return `${code} ${name}`;
  }

  get wo_authorized(): boolean {
    return this.authorization.uploader !== '';
  }

  /** The lowest status at which the work order can be archived. */
  get min_status_archive(): number {
    const { config_28 } = this.config;
    const family = ['CORR', 'PREV', 'IMP'].indexOf(this.wo.type_type);
    // A family that the site leaves out of its list can't be archived.
    return config_28 && family >= 0 ? parseInt(config_28.split(',')[family], 10) : 6;
  }

  /** For the list below: how the work order stands now. */
  handBack(): WorkOrderHandBack | undefined {
    if (!this.loaded) return undefined;
    const { wo_id: id, wo_name: name, wo_status: status, wo_schedule_time: time } = this.wo;
    return { kind: 'wo', id, name, status, time };
  }

  /** Tells the user of the first obstacle that stands. */
  async stoppedBy(...obstacles: Obstacle[]): Promise<boolean> {
    const first = obstacles.find((obstacle) => obstacle.stands(this));
    if (first) await this.dialogCtrl.stdAlert('ALERT', first.text, first.button);
    if (first === tasksOpen) this.unfinished.next();
    return !!first;
  }

  /** The work is done here. */
  async close(): Promise<void> {
    const { instance } = this.page;
    if (instance) await this.navigation.closePage(instance);
  }

  /** What was done here shows again when the work order is opened without network. */
  async keepCopy(): Promise<void> {
    if (!this.loaded || this.isLeft || !(this.copies.has(this.wo_id) || this.taskCtrl.nbToSync())) return;
    const { wo, tasks, attachments, spare_parts, employees, authorization, acceptance, permits, documents } = this;
    const { sop_plans, sop_wos, son_wos, prev_wos, trainings_ok } = this;
    const bundle: WorkOrderBundle = {
      ...{ wo, tasks, attachments, spare_parts, employees, authorization, acceptance, permits, documents },
      ...{ sop_plans, sop_wos, son_wos, prev_wos, trainings_ok },
      have_nfc: this.have_nfc ? 1 : 0,
    };
    await this.copies.keep(this.wo_id, bundle, this.wo_offline ? this.expires : undefined);
  }

  /** The task screens work on the same records. */
  private shareTasks(): void {
    this.taskCtrl.task_data = this.tasks;
    this.taskCtrl.wo_type_code = this.wo.type_code;
  }

  private display_wo_loaded(bundle: WorkOrderBundle): void {
    const { wo, authorization, acceptance } = bundle;
    wo.wo_status = Number(wo.wo_status);
    wo.wo_error_message_id ||= null;
    const speciality = this.basicCtrl.basic_data?.specialities.find(({ code }) => code === wo.speciality_code);
    if (speciality) wo.wo_speciality_id = speciality.id;
    this.wo = wo;
    this.tasks = bundle.tasks;
    this.shareTasks();

    this.attachments = bundle.attachments;
    this.spare_parts = bundle.spare_parts.map((line) => ({ ...line, issued_qty: Number(line.issued_qty) || 0 }));
    this.employees = bundle.employees;
    for (const line of this.employees) if (isNoTime(line.wo_worked_time)) line.wo_worked_time = 0;
    this.authorization = authorization.base64 ? authorization : unsigned();
    // An acceptance counts only on a finished work order.
    this.acceptance = acceptance.base64 && this.isFinished ? acceptance : unsigned();
    this.permits = bundle.permits ?? this.permits;
    this.documents = bundle.documents ?? this.documents;
    this.sop_plans = bundle.sop_plans ?? this.sop_plans;
    this.sop_wos = bundle.sop_wos ?? this.sop_wos;
    this.son_wos = bundle.son_wos ?? this.son_wos;
    this.prev_wos = bundle.prev_wos ?? this.prev_wos;
    this.have_nfc ||= Number(bundle.have_nfc) === 1;
    this.trainings_ok = bundle.trainings_ok ?? this.trainings_ok;
    this.loaded = true;
    this.feedback.addWaiting(wo);
    layWaitingEdits(this, this.taskCtrl);
    if (this.isFinished) {
      const text = this.dialogCtrl.text('WO_IS_ALREADY_FINISHED', { wo_id: String(this.wo_id) });
      void this.dialogCtrl.stdAlert('ALERT', text, 'CLOSE');
    }
  }

  private async loadCopy(failure: unknown, copy?: StoredWorkOrder): Promise<void> {
    if (copy && isOffline(failure)) {
      await this.dialogCtrl.presentToast('WORK_ORDER_LOADED_OFFLINE');
      this.wo_offline = true;
      this.expires = copy.expires;
      this.display_wo_loaded(copy);
      return;
    }
    const isGone = failure instanceof RequestFailure && failure.code === 404;
    if (isGone) await this.navigation.closePage(this.page.instance ?? this);
    if (!isGone || failure.status === 200) throw failure;
  }
}

function unsigned(): SignatureRecord {
  return { uploader: '', time: '', base64: '' };
}
