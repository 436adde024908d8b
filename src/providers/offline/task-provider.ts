import { inject, Injectable } from '@angular/core';
import type { Attachment } from '../records/attachment';
import { AuthProvider } from '../session/auth-provider';
import { DataServiceProvider } from '../server/data-service-provider';
import { DialogProvider } from '../dialog-provider';
import { Data, EamServer, MOBILE, Written } from '../server/eam-server';
import { Delivery, laneOf } from './delivery';
import {
  AttachmentEntry,
  EditQueueName,
  EmployeeField,
  Entries,
  Id,
  isIn,
  LineEdit,
  Queued,
  QueueName,
  resultOf,
  shownResult,
  Waiting,
  WoEditEntry,
} from './entries';
import { decidedBy, isAsSeen, taskOf, WorkOrderRecords } from './lay-entry';
import { creationOf, NewWorkOrder } from './new-work-order';
import { OfflineQueue } from './offline-queue';
import { Outbox } from './outbox';
import { QueueRequests, TIMEOUT } from './queue-requests';
import { isRefusal } from './refusal';
import { StoppedWork } from './stopped-work';
import { SyncRun } from './sync-run';
import { ChangedMeanwhile, RequestFailure } from '../server/request-failure';
import { sameValue } from '../same-value';
import { serverTime } from '../server/server-time';
import { SessionEnd } from '../session/session-end';
import { WORK_ORDERS } from '../records/work-order-paths';
import type { TaskGroup, WoTask } from '../records/work-order-task';

const OPTIONS = { timeout: TIMEOUT };

/** `now` is the work order as it was read before, where that was asked for. */
type Request<Entry, Reply> = (entry: Entry, now?: WorkOrderRecords) => Promise<Reply>;

/** How a reading stands to the parameter's limits. */
export interface ReadingResult {
  result_reading?: string;
  level?: number | string;
  /** 0 when no work order was issued for an alarm. */
  wo_issued?: number;
}

export type EditRequest = Request<WoEditEntry, Data<Written>>;

/** A work order as its screen shows it. */
export interface OpenWorkOrder {
  wo_id: number;
  /** A part of it as the server had it, and with each of the steps that the user has made since. */
  statesOf(about: (records: WorkOrderRecords) => unknown): string[] | undefined;
  /**
   * The work order as the server has it; one reading serves all that was done before it. Undefined when the server
   * doesn't tell: it may take the work all the same.
   */
  look(since: number): Promise<WorkOrderRecords | undefined>;
}

interface StatusReply {
  updated: string;
  /** Procedures that may follow the finished work. */
  sops?: unknown[];
}

/**
 * What the screens of a running work order share, and the work that waits for the server: seven queues, and the syncs
 * that the user starts.
 */
@Injectable({ providedIn: 'root' })
export class TaskProvider {
  private readonly server = inject(EamServer);
  private readonly auth = inject(AuthProvider);
  private readonly dataService = inject(DataServiceProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly requests = inject(QueueRequests);
  private readonly outbox = inject(Outbox);
  private readonly delivery = inject(Delivery);
  private readonly stopped = inject(StoppedWork);
  private run?: SyncRun;
  /** New work orders on their way, while none of their screens shows. */
  private readonly creations = new WeakMap<Waiting, AbortController>();

  readonly sync_new_wo = new OfflineQueue('sync_new_wo');
  readonly sync_status = new OfflineQueue('sync_status');
  readonly sync_task = new OfflineQueue('sync_task');
  readonly sync_feedback = new OfflineQueue('sync_feedback');
  readonly sync_reading = new OfflineQueue('sync_reading');
  readonly sync_attachment = new OfflineQueue('sync_attachment');
  readonly sync_fa = new OfflineQueue('sync_fa');

  /** The work order on the execution screen: by what it shows the user decides. */
  open_wo?: OpenWorkOrder;
  /** The type of the work order on the execution screen. */
  wo_type_code = '';
  /** The tasks of that work order; its screens change the very records. */
  task_data: TaskGroup[] = [];
  /** The codes last confirmed by a scan. */
  last_qr_code?: string;
  last_nfc_code?: string;
  last_epc_rfid?: string;

  constructor() {
    inject(SessionEnd).add(() => {
      if (this.run) this.run.ended = true;
      // The next user has to go to the asset himself.
      this.last_qr_code = this.last_nfc_code = this.last_epc_rfid = undefined;
    });
    this.delivery.accepted.subscribe(({ entry }) => {
      const isNew = isIn(entry, 'sync_new_wo');
      if (isNew || isIn(entry, 'sync_status')) void this.dataService.clearGroup('searchWorkOrders');
      if (isNew && !this.run) this.uploadLeft(({ queued }) => queued.id.startsWith(`${entry.queued.id}.`));
    });
  }

  get is_syncing(): boolean {
    return !!this.run;
  }

  /**
   * Whether a queued work order can be worked on: what changes while it is being sent would be lost. A request that
   * finds no answer is given up for it; the server knows the work order again should it have come through.
   */
  async canOpen(wo: Queued<NewWorkOrder>): Promise<boolean> {
    if (this.run) return false;
    this.creations.get(wo)?.abort();
    await this.delivery.inTurn(laneOf(wo), async () => undefined, true);
    return !this.run && this.outbox.has(wo);
  }

  /** Of the sync that runs. */
  get progress(): { done: number; total: number } | undefined {
    return this.run?.progress;
  }

  /** How many edits wait; the new work orders are not counted. */
  nbToSync(): number {
    return this.outbox.entries.filter((entry) => !isIn(entry, 'sync_new_wo') && this.outbox.isWaiting(entry)).length;
  }

  /** A work order's status with what was done here, for a record that the server has sent. */
  statusOf(wo_id: Id, status: number): number {
    const last = this.outbox.of('sync_status').findLast(({ w }) => sameValue(w, wo_id));
    const isSigned = this.outbox.of('sync_fa').some((edit) => edit.type === 2 && sameValue(edit.wo_id, wo_id));
    return Number(status) > 5 ? status : isSigned ? 6 : (last?.s ?? status);
  }

  /** The fields of a work order that were entered here and that the server doesn't have yet, by their names. */
  unsentFieldsOf(wo_id: Id): Record<string, unknown> {
    const edits = this.outbox.of('sync_fa').filter((edit) => sameValue(edit.wo_id, wo_id));
    return Object.fromEntries(
      edits.flatMap((edit) => (edit.type === 'patch' ? [[edit.data.field, edit.data.value]] : [])),
    );
  }

  /** Sends everything that waits. */
  async sync(): Promise<void> {
    await this.replay((run) => run.start(), true);
  }

  /** Sends one queue, and what was done before on the same work orders; gives the server's last answer. */
  syncQueue(name: EditQueueName): Promise<unknown> {
    const last = new Map(this.outbox.of(name).map((entry) => [laneOf(entry), entry.queued.at]));
    const includes = (entry: Waiting) => isIn(entry, name) || entry.queued.at < (last.get(laneOf(entry)) ?? 0);
    return this.replay((run) => run.tryOut(name), false, includes);
  }

  /**
   * Runs a request that can't wait without network, behind all that waits for the work order: the server has to know
   * that first.
   */
  inOrder<Reply>(wo_id: Id, request: () => Promise<Reply>): Promise<Reply> {
    return this.delivery.inOrder(wo_id, request);
  }

  /** For a decision: the result fails once the server has refused what was entered before it. */
  countOnEntries(wo_id: Id): () => void {
    return this.delivery.countOnEntries(wo_id);
  }

  getNextTask(wo_task_id: number | string): WoTask | false | undefined {
    for (const { asset_task } of this.task_data) {
      const index = asset_task.findIndex((task) => sameValue(task.wo_task_id, wo_task_id));
      if (index >= 0) return asset_task[index + 1] ?? false;
    }
    return undefined;
  }

  getTask(wo_task_id: number | string): WoTask | undefined {
    return this.allTasks.find((task) => sameValue(task.wo_task_id, wo_task_id));
  }

  /*
   * Edits that wait when there is no answer for now: then there is no reply. Refusals are the caller's.
   */

  updateStatus(
    wo_id: number,
    status: number,
    late?: () => void,
    check?: () => void,
  ): Promise<Data<StatusReply> | undefined> {
    const path = `${MOBILE}/maintenance/work_orders_status/${wo_id}`;
    const entry = { w: wo_id, s: status, t: serverTime().slice(0, 16) };
    const request = () => {
      check?.();
      return this.server.put<Data<StatusReply>>(path, { status }, OPTIONS);
    };
    return this.send('sync_status', [entry], wo_id, request, late);
  }

  /** It goes by the way of the sync at once: there it has its time and id, and a repetition is known. */
  saveFeedback(wo_id: number, text: string): Promise<object | undefined> {
    const entry = { w: wo_id, f: text, t: serverTime().slice(0, 16) };
    const added = this.outbox.add('sync_feedback', [entry], { wo_id });
    return this.delivery.send(added, () => this.requests.sync(added));
  }

  updateTask(task: WoTask): Promise<object | undefined> {
    const path = `${WORK_ORDERS}/${task.wo_id}/tasks/${task.wo_task_id}`;
    const body = { ...task };
    return this.sendOrKeep('sync_task', resultOf(task), task.wo_id, (result, now) => {
      const known = now && taskOf(now.tasks, task.wo_task_id);
      return this.server.put(path, { ...body, ...known, ...shownResult(result) }, OPTIONS);
    });
  }

  /** For the next sync, without a try at the network. */
  async keepTaskResult(task: WoTask): Promise<void> {
    const added = this.add('sync_task', [resultOf(task)], task.wo_id);
    await Promise.all([this.outbox.replaceOlder(added), this.sync_task.store()]);
  }

  /** Gives the result and remark of a task to all open tasks of its asset. */
  async setEqpNotAvailable(task: WoTask): Promise<object | undefined> {
    const { wo_id, asset_code } = task;
    const open = this.allTasks.filter(
      (other) => sameValue(other.asset_code, asset_code) && sameValue(other.task_result_code, 0),
    );
    const results = open.map((other) => resultOf({ ...task, wo_task_id: other.wo_task_id }));
    const options = { ...OPTIONS, query: { asset_code } };
    const body = { ...task };
    const request = () => this.server.put<object>(`${WORK_ORDERS}/${wo_id}/tasks/`, body, options);
    if (!results.length) return {};
    const before = open.map((other) => ({ ...other }));
    const given = shownResult(results[0]);
    for (const other of open) Object.assign(other, given);
    try {
      return await this.delivery.send(this.add('sync_task', results, wo_id), request);
    } catch (failure) {
      open.forEach((other, at) => {
        if (isRefusal(failure) && other.task_result_code === given.task_result_code) Object.assign(other, before[at]);
      });
      throw failure;
    }
  }

  saveTaskReading(
    parameter_code: string,
    value: number | string,
    { wo_id, wo_task_id }: Pick<WoTask, 'wo_id' | 'wo_task_id'>,
    late?: (reply: Data<ReadingResult>) => void,
  ): Promise<Data<ReadingResult> | undefined> {
    const path = `${MOBILE}/assets/parameters/${encodeURIComponent(parameter_code)}/readings/`;
    const body = { parameter_reading_value: value, wo_task_id };
    const reading = { i: wo_task_id, v: value, p: parameter_code, t: serverTime(), synced: false } as const;
    return this.sendOrKeep('sync_reading', reading, wo_id, () => this.server.post(path, body, OPTIONS), late);
  }

  /** Chooses the free field that is a task's result. */
  recordFreefield(wo_id: number, wo_task_id: number, value: string): Promise<Data<Written> | undefined> {
    return this.saveEdit({ type: 'wo_task_result', wo_id, data: { wo_task_id, wo_task_result: value } });
  }

  /** One field, code, line or signature of a work order. */
  saveEdit(
    edit: WoEditEntry,
    request: EditRequest = (kept, now) => this.requests.edit(kept, now),
  ): Promise<Data<Written> | undefined> {
    if (edit.type === 'employee') edit = { ...edit, changed: this.changedOf(edit) };
    return this.sendOrKeep('sync_fa', edit, edit.wo_id, request);
  }

  /** In the background. Whatever goes wrong is reported, and the file waits. */
  uploadFile(entry: AttachmentEntry, wo_id: Id): Promise<Attachment | undefined> {
    const added = this.outbox.add('sync_attachment', [entry], { wo_id });
    return this.delivery.send(added, () => this.requests.upload(entry), true);
  }

  /** Files of other records than work orders, left over from an earlier session: no sync is offered for them. */
  async resumeUploads(): Promise<void> {
    await this.outbox.ready;
    this.uploadLeft(({ page }) => !['wo', 'wo_task'].includes(page));
  }

  /** Its files follow by themselves. `asksImpact` when the form holds that field. */
  async createWorkOrder(wo: NewWorkOrder, asksImpact: boolean): Promise<number | undefined> {
    const creation = creationOf(wo, asksImpact);
    const waiting = { ...wo, wo_impact_function: undefined, ...creation };
    const added = this.outbox.add('sync_new_wo', [waiting], { sent: structuredClone(waiting) });
    const sending = new AbortController();
    this.creations.set(added[0], sending);
    const reply = await this.delivery.send(added, () => this.requests.create(creation, sending.signal));
    if (!reply) this.tellNoNetwork();
    return reply?.data.id;
  }

  private uploadLeft(isDue: (entry: Queued<AttachmentEntry>) => boolean): void {
    for (const entry of this.outbox.of('sync_attachment').filter(isDue)) {
      void this.delivery.send([entry], () => this.requests.upload(entry), true);
    }
  }

  private get allTasks(): WoTask[] {
    return this.task_data.flatMap(({ asset_task }) => asset_task);
  }

  private send<Name extends QueueName, Reply>(
    queue: Name,
    entries: Entries[Name][],
    wo_id: Id,
    request: Request<Entries[Name], Reply>,
    late?: (reply: Reply) => void,
  ): Promise<Reply | undefined> {
    const added = this.add(queue, entries, wo_id);
    const [entry] = added;
    const attempt = async () => {
      // A reading is only added: what others have read until now stays.
      const isBound = entry.queued.seen && queue !== 'sync_reading';
      const now = isBound ? await this.screenOf(wo_id)?.look(entry.queued.at) : undefined;
      if (now && !isAsSeen(now, entry)) throw new ChangedMeanwhile();
      return request(entry, now);
    };
    const told = () => attempt().catch((failure: unknown) => this.refuse(entry, failure));
    return this.delivery.send(added, told, false, late);
  }

  /** With what the user has seen when he decided. */
  private add<Name extends QueueName>(queue: Name, entries: Entries[Name][], wo_id: Id): Queued<Entries[Name]>[] {
    const added = this.outbox.add(queue, entries, { wo_id });
    for (const entry of added) {
      const about = decidedBy(entry);
      entry.queued.seen = about && this.screenOf(wo_id)?.statesOf(about);
      const task = taskIdOf(entry);
      if (task !== undefined) entry.queued.task_name = this.getTask(task)?.task_name;
    }
    return added;
  }

  private screenOf(wo_id: Id): OpenWorkOrder | undefined {
    return sameValue(this.open_wo?.wo_id, wo_id) ? this.open_wo : undefined;
  }

  /** By then the screen may show another task. */
  private refuse(entry: Waiting, failure: unknown): never {
    const { task_name } = entry.queued;
    if (task_name && isRefusal(failure)) failure.message = `${task_name}: ${this.dialogCtrl.text(failure.message)}`;
    throw failure;
  }

  /** What still waits of the same line goes along: this takes its place. */
  private changedOf({ data, changed }: LineEdit): EmployeeField[] | undefined {
    const names = new Set(changed);
    for (const edit of this.outbox.of('sync_fa')) {
      if (edit.type !== 'employee' || !sameValue(edit.data.wo_employee_id, data.wo_employee_id)) continue;
      if (!edit.changed) return undefined;
      for (const name of edit.changed) names.add(name);
    }
    return changed && [...names];
  }

  /** What the last screen has let go is on its way: the server answers, but takes long. */
  get isSlow(): boolean {
    return this.delivery.isSlow;
  }

  /** For what has to wait. Not when the server will have it soon. */
  tellNoNetwork(): void {
    if (!this.isSlow) void this.dialogCtrl.presentToast('NO_NETWORK');
  }

  /** Only the first entry that has to wait is worth a word. */
  private async sendOrKeep<Name extends EditQueueName, Reply extends object>(
    queue: Name,
    entry: Entries[Name],
    wo_id: Id,
    request: Request<Entries[Name], Reply>,
    late?: (reply: Reply) => void,
  ): Promise<Reply | undefined> {
    const isFirst = !this[queue].length;
    const reply = await this.send(queue, [entry], wo_id, request, late);
    if (!reply && isFirst) this.tellNoNetwork();
    return reply;
  }

  /** One at a time: a second start while one runs does nothing. */
  private async replay(
    work: (run: SyncRun) => Promise<void>,
    announces: boolean,
    includes: (entry: Waiting) => boolean = () => true,
  ): Promise<unknown> {
    if (this.run) return undefined;
    const { delivery, outbox, requests } = this;
    const isDue = (entry: Waiting) => !entry.queued.isStopped && includes(entry);
    const run = (this.run = new SyncRun(delivery, outbox, requests, isDue));
    const stopped = () => outbox.entries.filter((entry) => entry.queued.isStopped && includes(entry));
    const asked = new Set<Waiting>();
    let failure: unknown;
    try {
      do {
        const open = stopped().filter((entry) => !asked.has(entry));
        for (const entry of open) asked.add(entry);
        await this.stopped.decide(open);
        await work(run);
      } while (stopped().some((entry) => !asked.has(entry)));
    } catch (error) {
      failure = error;
    } finally {
      this.run = undefined;
    }
    if (!run.ended) this.report(run, failure, announces && !stopped().length);
    if (!run.ended && run.progress.done) void this.auth.computeIndicators();
    return run.answer;
  }

  private report({ reasons }: SyncRun, failure: unknown, announces: boolean): void {
    if (failure && !(failure instanceof RequestFailure)) {
      this.dialogCtrl.handle_error(failure);
    } else if (failure || reasons.size) {
      const message = [this.dialogCtrl.text('CANNOT_SYNC'), ...reasons].join('\n');
      void this.dialogCtrl.stdAlert('ALERT', message, 'CLOSE');
    } else if (announces) {
      void this.dialogCtrl.stdAlert('ALERT', 'SUCCESSFULLY_SYNCED', 'OK');
    }
  }
}

function taskIdOf(entry: Waiting): Id | undefined {
  if (isIn(entry, 'sync_task') || isIn(entry, 'sync_reading')) return entry.i;
  return isIn(entry, 'sync_fa') && entry.type === 'wo_task_result' ? entry.data.wo_task_id : undefined;
}
