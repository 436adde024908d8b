import { inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Subject } from 'rxjs';
import type { Attachment } from '../../../providers/records/attachment';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { OpenPage } from '../../../providers/navigation/open-page';
import { Accepted, Delivery, PATIENCE } from '../../../providers/offline/delivery';
import type { Waiting } from '../../../providers/offline/entries';
import { layEntry, WorkOrderRecords } from '../../../providers/offline/lay-entry';
import { Outbox } from '../../../providers/offline/outbox';
import { endsSession, isRefusal } from '../../../providers/offline/refusal';
import { WorkOrderCopies } from '../../../providers/offline/work-order-copies';
import { RequestFailure } from '../../../providers/server/request-failure';
import { sameValue } from '../../../providers/same-value';
import { isNoTime } from '../../../providers/server/server-time';
import { OpenWorkOrder, TaskProvider } from '../../../providers/offline/task-provider';
import type { TaskGroup } from '../../../providers/records/work-order-task';
import { WORK_ORDERS } from '../../../providers/records/work-order-paths';
import { TIMEOUT } from '../../../providers/offline/queue-requests';
import type { Change } from '../../../components/load-state/loaded-record';
import { LoadedWorkOrder } from '../loaded-work-order';
import { RIGHTS } from '../../../providers/records/site-config';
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
import type { WorkOrderHandBack } from '../lists/work-order-list-item';
import { FINISHED, isClosed, ON_GOING } from '../work-order-status';
import { readExecutionConfig } from './execution-config';
import { type Obstacle, tasksOpen } from './obstacles';
import { EditedRecords, takeOver } from './shown-records';

/** What a list passes; the lists know a work order's id by the one name, its own screens by the other. */
interface Params {
  wo_id?: number;
  id?: number;
}

/** So long the user waits for a work order without a word, in milliseconds. */
const LONG = 15_000;

/**
 * The work order on the execution screen: as the server has it, with what waits laid over it. The screen's sections
 * share it; each shows its part of the records.
 */
@Injectable()
export class WorkOrderExecution implements OpenWorkOrder {
  private readonly server = inject(EamServer);
  private readonly copies = inject(WorkOrderCopies);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly basicCtrl = inject(BasicDataProvider);
  private readonly auth = inject(AuthProvider);
  private readonly taskCtrl = inject(TaskProvider);
  private readonly outbox = inject(Outbox);
  private readonly page = inject(OpenPage);
  /** The request that is under way. */
  private loading?: object;
  /** How much the server has taken: what was read before may lack it. */
  private taken = 0;
  /** The answer takes long: the device's records serve until it comes. */
  isSlow = false;
  /** Why there is nothing to show, as a text or its key. */
  failure = '';

  /** The id is kept from the opening: the opener's record may change under the screen. */
  readonly wo_id = Number((this.page.params as Params).wo_id ?? (this.page.params as Params).id);

  private readonly path = `${WORK_ORDERS}/${this.wo_id}`;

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
  /** Feedback that is typed and not saved yet. */
  newFeedback = '';

  /** No action works before a record is there, and nothing of a blank one is handed to the list. */
  loaded = false;
  /** It was archived or cancelled before it came: there is nothing left to do here. */
  isClosed = false;
  /** The stored copy shows. */
  wo_offline = false;
  /** The records without what waits, and with it as they were shown last. */
  private stored?: StoredWorkOrder;
  private shown?: EditedRecords;
  /** What was done here since they were read: the server may have any of it. */
  private done: Waiting[] = [];
  /** When it was last read between two entries. */
  private lookedAt = 0;
  private readonly record = new LoadedWorkOrder(this.wo_id, (bundle) => this.take(bundle));
  /** Another screen has come in its place: what still arrives would mix with the tasks that show there. */
  private isLeft = false;

  readonly config = readExecutionConfig(this.basicCtrl, this.auth.preferences.user.role);
  readonly freefields = this.basicCtrl.getFreefields('wo');
  readonly mayWork = this.auth.getUserRight(RIGHTS.execution) > 1;

  /** The user has been told that tasks are open, and has to see which. */
  readonly unfinished = new Subject<void>();

  constructor() {
    inject(Delivery)
      .accepted.pipe(takeUntilDestroyed())
      .subscribe((accepted) => this.accept(accepted));
    this.outbox.changes.pipe(takeUntilDestroyed()).subscribe((entries) => {
      const own = entries.filter((entry) => this.isOwn(entry));
      this.done.push(...own.filter((entry) => this.outbox.has(entry) && !this.done.includes(entry)));
      if (own.length) this.show();
    });
  }

  /**
   * Loads the work order. In bad reception nothing ever answers: what the device holds serves after a while, until the
   * answer takes its place.
   */
  async display_wo(): Promise<void> {
    // Another work order may have been opened above this one.
    this.shareTasks();
    this.isLeft = false;
    const loading = (this.loading = {});
    const hasCopy = !this.loaded && !!(await this.copies.get(this.wo_id));
    this.failure = '';
    const answer = this.read(loading, hasCopy);
    if (!hasCopy && !this.loaded) {
      const impatient = setTimeout(() => {
        if (this.isCurrent(loading)) this.failure = 'NO_ANSWER_YET';
      }, LONG);
      return answer.finally(() => clearTimeout(impatient));
    }
    let timer: ReturnType<typeof setTimeout> | undefined;
    await Promise.race([answer, new Promise((resolve) => (timer = setTimeout(resolve, PATIENCE)))]);
    clearTimeout(timer);
    if (!this.isCurrent(loading)) return;
    this.isSlow = true;
    if (hasCopy) await this.displayCopy();
  }

  leave(): void {
    void this.keepCopy();
    this.isLeft = true;
    this.loading = undefined;
  }

  get busy(): boolean {
    return !!this.loading;
  }

  load(): Promise<void> {
    return this.display_wo();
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
    if (first) {
      const text = [this.dialogCtrl.text(first.text), ...(first.missing?.(this) ?? [])].join('\n');
      await this.dialogCtrl.stdAlert('ALERT', text, first.button);
    }
    if (first === tasksOpen) this.unfinished.next();
    return !!first;
  }

  /** The work is done here. */
  async close(): Promise<void> {
    const { instance } = this.page;
    if (instance) await this.navigation.closePage(instance);
  }

  /** Changes the work order otherwise than by what goes through the outbox: `LoadedRecord.change` of what shows. */
  change<Answer = true>(change: Change<WorkOrderBundle, Answer>): Promise<boolean> {
    const { attachments, spare_parts, sop_wos } = this;
    if (this.stored && this.shown) {
      this.record.value = { ...this.stored, ...this.shown, attachments, spare_parts, sop_wos };
    }
    return this.record.change(change);
  }

  statesOf(about: (records: WorkOrderRecords) => unknown): string[] | undefined {
    if (!this.stored) return undefined;
    const records = this.editedOf(this.stored);
    const states = [JSON.stringify(about(records))];
    for (const entry of this.done) {
      layEntry(records, entry);
      states.push(JSON.stringify(about(records)));
    }
    return states;
  }

  async look(since: number): Promise<WorkOrderRecords | undefined> {
    const now = Date.now();
    if (this.lookedAt > since) return this.stored;
    try {
      this.take(await this.server.get<WorkOrderBundle>(this.path, { timeout: TIMEOUT }));
    } catch (failure) {
      if (isRefusal(failure)) return undefined;
      throw failure;
    }
    this.lookedAt = now;
    return this.stored;
  }

  /** The server has taken something: an answer that is still under way may lack it, and is asked for again. */
  outdate(): void {
    this.taken++;
  }

  /** What the server has shows again when the work order is opened without network. */
  async keepCopy(): Promise<void> {
    const { stored } = this;
    const hasWork = () => this.outbox.entries.some((entry) => this.isOwn(entry));
    if (!stored || this.isLeft || !(this.copies.has(this.wo_id) || hasWork())) return;
    const { attachments, spare_parts, sop_wos } = this;
    const records = { ...stored, attachments, spare_parts, sop_wos };
    await this.copies.keep(this.wo_id, records, this.wo_offline ? stored.expires : undefined);
  }

  /** The task screens work on the same records. */
  private shareTasks(): void {
    this.taskCtrl.open_wo = this;
    this.taskCtrl.task_data = this.tasks;
    this.taskCtrl.wo_type_code = this.wo.type_code;
  }

  private async read(loading: object, hasCopy: boolean): Promise<void> {
    const { taken } = this;
    const current = Date.now();
    try {
      const bundle = await this.server.get<WorkOrderBundle>(this.path);
      if (!this.isCurrent(loading)) return;
      if (taken !== this.taken) return await this.display_wo();
      this.endLoading();
      this.wo_offline = false;
      this.display_wo_loaded({ ...bundle, current });
      void this.keepCopy();
    } catch (failure) {
      if (!this.isCurrent(loading)) return;
      const wasSlow = this.isSlow;
      this.endLoading();
      if (isRefusal(failure)) return await this.reject(failure);
      const isFault = !(failure instanceof RequestFailure);
      const isEnd = endsSession(failure);
      if (!(this.loaded || hasCopy)) this.failure = isFault ? 'ERROR' : isEnd ? 'SESSION_EXPIRED' : 'NO_NETWORK';
      if (isEnd || (isFault && this.failure)) this.dialogCtrl.handle_error(failure);
      else if (this.failure) return;
      else if (!this.loaded) await this.displayCopy();
      else if (!wasSlow || !hasCopy) this.sayOffline();
    }
  }

  /** The answer to a request that another has followed, or whose screen is gone, would mix with what shows now. */
  private isCurrent(loading: object): boolean {
    return this.loading === loading && !this.isLeft;
  }

  private endLoading(): void {
    this.loading = undefined;
    this.isSlow = false;
  }

  private async displayCopy(): Promise<void> {
    const { taken } = this;
    const copy = await this.copies.get<WorkOrderBundle>(this.wo_id);
    if (!copy || this.loaded || this.isLeft) return;
    if (taken !== this.taken) return this.displayCopy();
    this.sayOffline();
    this.display_wo_loaded(copy);
  }

  private sayOffline(): void {
    this.wo_offline = true;
    void this.dialogCtrl.presentToast(this.copies.has(this.wo_id) ? 'WORK_ORDER_LOADED_OFFLINE' : 'NO_NETWORK');
  }

  private display_wo_loaded(bundle: StoredWorkOrder): void {
    // Whoever has just finished it, or comes back from a screen above, knows.
    const isKnown = this.loaded && this.isFinished;
    this.display(bundle);
    if (this.isFinished && !this.isClosed && !isKnown) {
      const text = this.dialogCtrl.text('WO_IS_ALREADY_FINISHED', { wo_id: String(this.wo_id) });
      void this.dialogCtrl.stdAlert('ALERT', text, 'CLOSE');
    }
  }

  /** Read in its turn: an answer that is still under way may be older. */
  private take(bundle: WorkOrderBundle): void {
    this.outdate();
    this.wo_offline = false;
    this.display({ ...bundle, current: Date.now() });
  }

  private display(bundle: StoredWorkOrder): void {
    const { wo, authorization, acceptance } = bundle;
    wo.wo_status = Number(wo.wo_status);
    wo.wo_error_message_id ||= null;
    const speciality = this.basicCtrl.basic_data?.specialities.find(({ code }) => code === wo.speciality_code);
    if (speciality) wo.wo_speciality_id = speciality.id;
    for (const line of bundle.employees) if (isNoTime(line.wo_worked_time)) line.wo_worked_time = 0;

    this.attachments = bundle.attachments;
    this.spare_parts = bundle.spare_parts.map((line) => ({ ...line, issued_qty: Number(line.issued_qty) || 0 }));
    this.permits = bundle.permits ?? this.permits;
    this.documents = bundle.documents ?? this.documents;
    this.sop_plans = bundle.sop_plans ?? this.sop_plans;
    this.sop_wos = bundle.sop_wos ?? this.sop_wos;
    this.son_wos = bundle.son_wos ?? this.son_wos;
    this.prev_wos = bundle.prev_wos ?? this.prev_wos;
    this.have_nfc ||= Number(bundle.have_nfc) === 1;
    this.trainings_ok = bundle.trainings_ok ?? this.trainings_ok;
    this.stored = {
      ...bundle,
      authorization: authorization.base64 ? authorization : unsigned(),
      // An acceptance counts only on a finished work order.
      acceptance: acceptance.base64 && wo.wo_status >= FINISHED ? acceptance : unsigned(),
    };
    this.loaded = true;
    this.isClosed = isClosed(wo.wo_status);
    this.done = this.outbox.entries.filter((entry) => this.isOwn(entry));
    this.show();
  }

  /** Lays over the records what the server doesn't have yet. */
  private show(): void {
    if (!this.stored) return;
    const records = this.editedOf(this.stored);
    const { laid } = this.stored;
    for (const entry of this.outbox.entries) {
      if (this.isOwn(entry) && !laid?.includes(entry.queued.id)) layEntry(records, entry);
    }
    takeOver(this, records, this.shown);
    this.shown = records;
    if (!this.isLeft) this.shareTasks();
  }

  private editedOf({ wo, tasks, employees, authorization, acceptance, current }: StoredWorkOrder) {
    return structuredClone({ wo, tasks, employees, authorization, acceptance, attachments: [], current });
  }

  private accept({ entry, reply }: Accepted): void {
    if (!this.isOwn(entry)) return;
    this.outdate();
    if (!this.stored) return;
    if (!this.stored.laid?.includes(entry.queued.id)) layEntry(this.stored, entry, reply);
    this.stored.current = Date.now();
  }

  private isOwn({ queued }: Waiting): boolean {
    const isUnknown = queued.wo_id === undefined && queued.queue !== 'sync_attachment';
    return isUnknown || sameValue(queued.wo_id, this.wo_id);
  }

  private async reject(failure: RequestFailure): Promise<void> {
    const isGone = failure.code === 404;
    if (isGone) await this.navigation.closePage(this.page.instance ?? this);
    if (!isGone && !this.loaded) this.failure = this.dialogCtrl.errorText(failure);
    else if (!isGone || failure.status === 200) this.dialogCtrl.handle_error(failure);
  }
}

function unsigned(): SignatureRecord {
  return { uploader: '', time: '', base64: '' };
}
