import { inject, Injectable } from '@angular/core';
import type { Attachment } from './attachment';
import { AuthProvider } from './auth-provider';
import { DialogProvider } from './dialog-provider';
import { Data, EamServer, MOBILE, RequestOptions, Written } from './eam-server';
import { AttachmentEntry, attachmentEntry, TaskResultEntry, WoEditEntry } from './offline/entries';
import { creationOf, NewWorkOrder } from './offline/new-work-order';
import type { OfflineQueue } from './offline/offline-queue';
import { EditQueueName, offlineQueues } from './offline/offline-queues';
import { QueueRequests } from './offline/queue-requests';
import { Replay } from './offline/replay';
import { RequestFailure } from './request-failure';
import { sameValue } from './same-value';
import { serverTime } from './server-time';
import { SessionEnd } from './session-end';
import { WORK_ORDERS } from './work-order-paths';
import type { TaskGroup, WoTask } from './work-order-task';

const TIMEOUT = 5000;

/** How a reading stands to the parameter's limits. */
export interface ReadingResult {
  result_reading?: string;
  level?: number | string;
  /** 0 when no work order was issued for an alarm. */
  wo_issued?: number;
}

export interface StatusReply {
  updated: string;
  /** Procedures that may follow the finished work. */
  sops?: unknown[];
}

/**
 * What the screens of a running work order share, and the work that waits for the server: seven queues and their
 * replay, which the user starts.
 */
@Injectable({ providedIn: 'root' })
export class TaskProvider {
  private readonly server = inject(EamServer);
  private readonly auth = inject(AuthProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly requests = inject(QueueRequests);
  private readonly queues = offlineQueues();
  private run?: Replay;

  readonly sync_new_wo = this.queues.sync_new_wo;
  readonly sync_status = this.queues.sync_status;
  readonly sync_task = this.queues.sync_task;
  readonly sync_feedback = this.queues.sync_feedback;
  readonly sync_reading = this.queues.sync_reading;
  readonly sync_attachment = this.queues.sync_attachment;
  readonly sync_fa = this.queues.sync_fa;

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
    });
  }

  get is_syncing(): boolean {
    return !!this.run;
  }

  /** Of the replay that runs. */
  get progress(): { done: number; total: number } | undefined {
    return this.run?.progress;
  }

  /** How many edits wait; the new work orders are not counted. */
  nbToSync(): number {
    const { sync_new_wo, ...edits } = this.queues;
    return Object.values(edits).reduce((sum, { length }) => sum + length, 0);
  }

  /** Sends everything that waits. */
  async sync(): Promise<void> {
    await this.replay((run) => run.all(), true);
  }

  /** Sends the edits alone. */
  async syncOffline(): Promise<void> {
    await this.replay((run) => run.edits(), true);
  }

  /** Sends from one queue; gives the server's last answer. */
  syncQueue(name: EditQueueName): Promise<unknown> {
    return this.replay((run) => run.only(name), false);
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
   * Edits that wait when the server can't be reached: then there is no reply. Other failures are the caller's.
   */

  updateStatus(wo_id: number, status: number): Promise<Data<StatusReply> | undefined> {
    const path = `${MOBILE}/maintenance/work_orders_status/${wo_id}`;
    const entry = { w: wo_id, s: status, t: serverTime().slice(0, 16) };
    return this.sync_status.send(entry, () => this.server.put(path, { status }, { timeout: TIMEOUT }));
  }

  updateTask(task: WoTask): Promise<object | undefined> {
    const path = `${WORK_ORDERS}/${task.wo_id}/tasks/${task.wo_task_id}`;
    return this.sendOrKeep(this.sync_task, resultOf(task), () => this.server.put(path, task, { timeout: TIMEOUT }));
  }

  /** For the next sync, without a try at the network. */
  keepTaskResult(task: WoTask): Promise<void> {
    return this.sync_task.add(resultOf(task));
  }

  /** Gives the result and remark of a task to all open tasks of its asset. */
  async setEqpNotAvailable(task: WoTask): Promise<object | undefined> {
    const { wo_id, asset_code, task_result_code, wo_task_remark } = task;
    const open = this.allTasks.filter(
      (other) => sameValue(other.asset_code, asset_code) && sameValue(other.task_result_code, 0),
    );
    const results = open.map((other) => resultOf({ ...task, wo_task_id: other.wo_task_id }));
    const options = { query: { asset_code }, timeout: TIMEOUT };
    const reply = await this.sync_task.sendAll(results, () =>
      this.server.put<object>(`${WORK_ORDERS}/${wo_id}/tasks/`, task, options),
    );
    for (const other of open) Object.assign(other, { task_result_code, wo_task_remark });
    return reply;
  }

  saveTaskReading(
    parameter_code: string,
    value: number | string,
    wo_task_id: number | string,
  ): Promise<Data<ReadingResult> | undefined> {
    const path = `${MOBILE}/assets/parameters/${encodeURIComponent(parameter_code)}/readings/`;
    const body = { parameter_reading_value: value, wo_task_id };
    const reading = { i: wo_task_id, v: value, p: parameter_code, t: serverTime(), synced: false } as const;
    return this.sendOrKeep(this.sync_reading, reading, () => this.server.post(path, body, { timeout: TIMEOUT }));
  }

  /** Chooses the free field that is a task's result. */
  recordFreefield(wo_id: number, wo_task_id: number, value: string): Promise<Data<Written> | undefined> {
    const data = { wo_task_id, wo_task_result: value };
    return this.saveEdit({ type: 'wo_task_result', wo_id, data }, { timeout: TIMEOUT });
  }

  /** One field, code or signature of a work order. */
  saveEdit(edit: WoEditEntry, options?: RequestOptions): Promise<Data<Written> | undefined> {
    return this.sendOrKeep(this.sync_fa, edit, () => this.requests.edit(edit, options));
  }

  /** In the background. Whatever goes wrong is reported, and the file waits. */
  uploadFile(entry: AttachmentEntry): Promise<Attachment | undefined> {
    return this.sync_attachment.send(entry, async () => {
      try {
        return await this.requests.upload(entry);
      } catch (failure) {
        this.dialogCtrl.handle_error(failure);
        throw new RequestFailure({ status: 0 });
      }
    });
  }

  /** Its files follow by themselves. `asksImpact` when the form holds that field. */
  async createWorkOrder(wo: NewWorkOrder, asksImpact: boolean): Promise<number | undefined> {
    const creation = creationOf(wo, asksImpact);
    const waiting = { ...wo, wo_impact_function: undefined, ...creation };
    const reply = await this.sync_new_wo.send(waiting, async () => {
      const created = await this.requests.create(creation);
      for (const file of wo.attachments) void this.uploadFile(attachmentEntry(file, 'wo', created.data.id!));
      return created;
    });
    if (!reply) void this.dialogCtrl.presentToast('NO_NETWORK');
    return reply?.data.id;
  }

  private get allTasks(): WoTask[] {
    return this.task_data.flatMap(({ asset_task }) => asset_task);
  }

  /** Only the first entry that has to wait is worth a word. */
  private async sendOrKeep<Entry extends object, Reply extends object>(
    queue: OfflineQueue<Entry>,
    entry: Entry,
    request: () => Promise<Reply>,
  ): Promise<Reply | undefined> {
    const isFirst = !queue.length;
    const reply = await queue.send(entry, request);
    if (!reply && isFirst) void this.dialogCtrl.presentToast('NO_NETWORK');
    return reply;
  }

  /** One at a time: a second start while one runs does nothing. */
  private async replay(work: (run: Replay) => Promise<void>, announces: boolean): Promise<unknown> {
    if (this.run) return undefined;
    const run = (this.run = new Replay(this.queues, {
      requests: this.requests,
      renew: () => this.auth.refreshJWT(),
      // What a server says when it breaks down is no text for the user.
      reason: (refusal) => (refusal.status === 500 ? 'HTTP 500' : this.dialogCtrl.errorText(refusal)),
    }));
    let failure: unknown;
    try {
      await Promise.all(Object.values(this.queues).map(({ ready }) => ready));
      await work(run);
    } catch (error) {
      failure = error;
    } finally {
      this.run = undefined;
    }
    if (!run.ended) this.report(run, failure, announces);
    return run.answer;
  }

  private report({ reasons }: Replay, failure: unknown, announces: boolean): void {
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

function resultOf({ wo_task_id, wo_task_remark, task_result_code }: WoTask): TaskResultEntry {
  return { i: wo_task_id, r: wo_task_remark, c: Number(task_result_code), t: serverTime() };
}
