import { inject, Injectable } from '@angular/core';
import { Subject } from 'rxjs';
import { DialogProvider } from '../../../providers/dialog-provider';
import { EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { PATIENCE } from '../../../providers/offline/delivery';
import { WorkOrderRecords } from '../../../providers/offline/lay-entry';
import { endsSession, isRefusal } from '../../../providers/offline/refusal';
import { WorkOrderCopies } from '../../../providers/offline/work-order-copies';
import { RequestFailure } from '../../../providers/server/request-failure';
import { OpenWorkOrder, TaskProvider } from '../../../providers/offline/task-provider';
import { WORK_ORDERS } from '../../../providers/records/work-order-paths';
import { TIMEOUT } from '../../../providers/offline/queue-requests';
import type { Change } from '../../../components/load-state/loaded-record';
import { LoadedWorkOrder } from '../loaded-work-order';
import { StoredWorkOrder, WorkOrderBundle } from '../work-order';
import type { WorkOrderHandBack } from '../lists/work-order-list-item';
import { type Obstacle, tasksOpen } from './obstacles';
import { ShownWorkOrder } from './shown-work-order';

/** So long the user waits for a work order without a word, in milliseconds. */
const LONG = 15_000;

/** The work order on the execution screen, which its sections share: loaded, kept on the device, and changed. */
@Injectable()
export class WorkOrderExecution extends ShownWorkOrder implements OpenWorkOrder {
  private readonly server = inject(EamServer);
  private readonly copies = inject(WorkOrderCopies);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly taskCtrl = inject(TaskProvider);
  /** The request that is under way. */
  private loading?: object;
  /** Settled once its answer shows, or takes long. */
  private reading = Promise.resolve();
  /** The device's copy shows as finished, and the user hasn't been told. */
  private isUntold = false;
  /** The answer takes long: the device's records serve until it comes. */
  isSlow = false;
  /** Why there is nothing to show, as a text or its key. */
  failure = '';

  private readonly path = `${WORK_ORDERS}/${this.wo_id}`;

  /** Feedback that is typed and not saved yet. */
  newFeedback = '';
  /** The stored copy shows. */
  wo_offline = false;
  /** When it was last read between two entries. */
  private lookedAt = 0;
  private readonly record = new LoadedWorkOrder(this.wo_id, (bundle) => this.take(bundle));
  /** Another screen has come in its place: what still arrives would mix with the tasks that show there. */
  private isLeft = false;

  /** The user has been told that tasks are open, and has to see which. */
  readonly unfinished = new Subject<void>();

  /**
   * Loads the work order. In bad reception nothing ever answers: what the device holds serves after a while, until the
   * answer takes its place.
   */
  display_wo(): Promise<void> {
    return (this.reading = this.loadNow());
  }

  private async loadNow(): Promise<void> {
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
    const { top = this.page } = this.navigation;
    return top === this.page;
  }

  /** For the list below: how the work order stands now. */
  handBack(): WorkOrderHandBack | undefined {
    if (!this.loaded) return undefined;
    const { wo_id: id, wo_name: name, wo_status: status, wo_schedule_time: time } = this.wo;
    return { kind: 'wo', id, name, status, time };
  }

  /** Tells the user of the first obstacle that stands. He may just have cleared it away on the screen above. */
  async stoppedBy(...obstacles: Obstacle[]): Promise<boolean> {
    const standing = () => obstacles.find((obstacle) => obstacle.stands(this));
    if (standing()) {
      const sent = this.navigation.followedToEnd();
      this.page.showWork(sent);
      await sent;
      if (!(await this.isCaughtUp())) return true;
    }
    const first = standing();
    if (first) {
      const text = [this.dialogCtrl.text(first.text), ...(first.missing?.(this) ?? [])].join('\n');
      await this.dialogCtrl.stdAlert('ALERT', text, first.button);
    }
    if (first === tasksOpen) this.unfinished.next();
    return !!first;
  }

  /** The work is done here, unless the user has gone on writing. */
  async close(): Promise<void> {
    const { instance } = this.page;
    if (instance && (!this.newFeedback || this.isClosed)) await this.navigation.closePage(instance);
  }

  /** Changes the work order otherwise than by what goes through the outbox: `LoadedRecord.change` of what shows. */
  async change<Answer = true>(change: Change<WorkOrderBundle, Answer>): Promise<boolean> {
    if (!(await this.isCaughtUp()) && change.ask) return false;
    const { attachments, spare_parts, sop_wos } = this;
    if (this.stored && this.shown) {
      this.record.value = { ...this.stored, ...this.shown, attachments, spare_parts, sop_wos };
    }
    return this.record.change(change);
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

  /** What the server has shows again when the work order is opened without network. */
  async keepCopy(): Promise<void> {
    const { stored } = this;
    const hasWork = () => this.outbox.entries.some((entry) => this.isOwn(entry));
    if (!stored || this.isLeft || !(this.copies.has(this.wo_id) || hasWork())) return;
    const { attachments, spare_parts, sop_wos } = this;
    const records = { ...stored, attachments, spare_parts, sop_wos };
    await this.copies.keep(this.wo_id, records, this.wo_offline ? stored.expires : undefined);
  }

  /** Waits for the reading under way. False when the user has gone on meanwhile. */
  async isCaughtUp(): Promise<boolean> {
    if (!this.busy) return true;
    this.page.showWork(this.reading);
    await this.reading;
    return this.isOnTop;
  }

  protected override show(): void {
    super.show();
    if (!this.isLeft) this.shareTasks();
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
    if (!this.busy) return this.display_wo_loaded(copy);
    // The answer may still tell something else.
    this.display(copy);
    this.isUntold = this.isFinished;
  }

  private sayOffline(): void {
    this.wo_offline = true;
    void this.dialogCtrl.presentToast(this.copies.has(this.wo_id) ? 'WORK_ORDER_LOADED_OFFLINE' : 'NO_NETWORK');
  }

  private display_wo_loaded(bundle: StoredWorkOrder): void {
    // Whoever has just finished it, or comes back from a screen above, knows.
    const isKnown = this.loaded && this.isFinished && !this.isUntold;
    this.isUntold = false;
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

  private async reject(failure: RequestFailure): Promise<void> {
    const isGone = failure.code === 404;
    if (isGone) await this.navigation.closePage(this.page.instance ?? this);
    if (!isGone && !this.loaded) this.failure = this.dialogCtrl.errorText(failure);
    else if (!isGone || failure.status === 200) this.dialogCtrl.handle_error(failure);
  }
}
