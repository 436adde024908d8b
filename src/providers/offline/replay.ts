import { RequestFailure } from '../request-failure';
import { attachmentEntry, sameSubject } from './entries';
import type { AttachmentEntry, WoEditEntry } from './entries';
import type { NewWorkOrder } from './new-work-order';
import { OfflineQueue, Queued, unqueued } from './offline-queue';
import type { EditQueueName, OfflineQueues, QueueName } from './offline-queues';
import type { QueueRequests } from './queue-requests';
import { isRefusal } from './refusal';

/** The most task results, or readings, that the server takes at once. */
const BATCH = 80;

/** A queue of whatever entries. */
interface Queue {
  readonly entries: Queued<object>[];
  remove(gone: (entry: Queued<object>) => boolean): Promise<void>;
  store(): Promise<void>;
}

interface Item {
  queue: Queue;
  entry: Queued<object>;
}

/** What a replay needs of the app. */
interface Surroundings {
  requests: QueueRequests;
  /** Renews the login; false when that fails. */
  renew(): Promise<boolean>;
  /** A refusal in the user's language. */
  reason(refusal: RequestFailure): string;
}

/**
 * One run through the queues. An entry leaves its queue once the server has taken it. One that is refused stays with
 * the reason, and the others go on; any other failure ends the run.
 */
export class Replay {
  /** What the server said to the last batch, or why the last entry is still there. */
  answer: unknown;
  /** The session is over: nothing more may be sent. */
  ended = false;
  readonly reasons = new Set<string>();
  /** Sent, or refused: this run is through with them. */
  private readonly settled = new WeakSet<object>();
  private scope: Queue[] = [];
  private done = 0;

  constructor(
    private readonly queues: OfflineQueues,
    private readonly app: Surroundings,
  ) {}

  get progress(): { done: number; total: number } {
    return { done: this.done, total: this.done + this.left };
  }

  /** The work orders that were created without network, then what was done on the others. */
  async all(): Promise<void> {
    this.scope = Object.values(this.queues);
    while (this.left) {
      await this.each(this.queues.sync_new_wo, this.create);
      await this.eachEdit();
    }
  }

  async edits(): Promise<void> {
    const { sync_new_wo, ...edits } = this.queues;
    this.scope = Object.values(edits);
    while (this.left) await this.eachEdit();
  }

  /** One queue. Of those that go in batches one batch, also an empty one: that tries out the connection. */
  async only(name: EditQueueName): Promise<void> {
    const queue = this.queues[name];
    this.scope = [queue];
    if (name === 'sync_attachment') await this.each(this.queues[name], this.upload);
    else if (name === 'sync_fa') await this.each(this.queues[name], this.edit);
    else await this.deliver(this.next(queue, BATCH), name === 'sync_reading' ? this.read : this.sync);
  }

  private get left(): number {
    return this.scope.reduce((sum, queue) => sum + this.next(queue).length, 0);
  }

  private async eachEdit(): Promise<void> {
    const { sync_status, sync_task, sync_feedback, sync_reading, sync_attachment, sync_fa } = this.queues;
    const together = () => [...this.next(sync_status), ...this.next(sync_task, BATCH), ...this.next(sync_feedback)];
    for (let batch = together(); batch.length; batch = together()) await this.deliver(batch, this.sync);
    while (this.next(sync_reading).length) await this.deliver(this.next(sync_reading, BATCH), this.read);
    await this.each(sync_attachment, this.upload);
    await this.each(sync_fa, this.edit);
  }

  private next(queue: Queue, most?: number): Item[] {
    const waiting = queue.entries.filter((entry) => !this.settled.has(entry));
    return waiting.slice(0, most).map((entry) => ({ queue, entry }));
  }

  private async each<Entry extends object>(
    queue: OfflineQueue<Entry>,
    send: (entry: Queued<Entry>) => Promise<void>,
  ): Promise<void> {
    for (let [item] = this.next(queue); item; [item] = this.next(queue)) {
      await this.deliver([item], () => send(item.entry as Queued<Entry>));
    }
  }

  /** A batch that is refused is halved until what can't be taken stands alone. */
  private async deliver(items: Item[], send: (items: Item[]) => Promise<unknown>): Promise<void> {
    try {
      this.answer = await this.request(() => send(items));
    } catch (failure) {
      if (!(failure instanceof RequestFailure)) throw failure;
      this.answer = failure.body ?? { status: failure.status, message: failure.message };
      if (!isRefusal(failure)) throw failure;
      // A server that doesn't know the request won't know it for fewer entries.
      if (items.length < 2 || [405, 501].includes(failure.status)) return this.refuse(items, failure);
      const half = Math.ceil(items.length / 2);
      await this.deliver(items.slice(0, half), send);
      return this.deliver(items.slice(half), send);
    }
    const sent = new Set<object>(items.map(({ entry }) => entry));
    for (const entry of sent) this.settled.add(entry);
    this.done += items.length;
    for (const queue of new Set(items.map((item) => item.queue))) await queue.remove((entry) => sent.has(entry));
  }

  private async refuse(items: Item[], refusal: RequestFailure): Promise<void> {
    const reason = this.app.reason(refusal);
    this.reasons.add(reason);
    this.done += items.length;
    for (const { entry } of items) {
      entry.queued.refusal = reason;
      this.settled.add(entry);
    }
    for (const queue of new Set(items.map((item) => item.queue))) await queue.store();
  }

  /** An expired login is renewed once for each request. */
  private async request<Reply>(send: () => Promise<Reply>): Promise<Reply> {
    if (this.ended) throw new RequestFailure({ ended: true });
    try {
      return await send();
    } catch (failure) {
      const expired = failure instanceof RequestFailure && failure.code === 401;
      if (!expired || !(await this.app.renew()) || this.ended) throw failure;
      return send();
    }
  }

  private readonly sync = (items: Item[]): Promise<unknown> => {
    const of = (name: QueueName) => entriesOf(items.filter(({ queue }) => queue === this.queues[name]));
    return this.app.requests.sync(of('sync_status'), of('sync_task'), of('sync_feedback'));
  };

  private readonly read = (items: Item[]): Promise<unknown> => this.app.requests.readings(entriesOf(items));

  private readonly upload = async (entry: Queued<AttachmentEntry>): Promise<void> => {
    await this.app.requests.upload(entry);
  };

  private readonly edit = async (edit: Queued<WoEditEntry>): Promise<void> => {
    const id = (await this.app.requests.edit(edit)).data?.id;
    if (edit.type !== 'employee' || !id) return;
    // What was changed meanwhile now belongs to a line that the server has.
    for (const later of this.queues.sync_fa) {
      if (later.type === 'employee' && later !== edit && sameSubject(later, edit)) later.data.wo_employee_id = id;
    }
  };

  /** What else was done on the new work order goes into the queues of the edits before it leaves its own. */
  private readonly create = async (wo: Queued<NewWorkOrder>): Promise<void> => {
    const wo_id = (await this.app.requests.create(unqueued(wo))).data?.id;
    if (!wo_id) throw new RequestFailure({ status: 0 });
    const { sync_fa, sync_attachment } = this.queues;
    const { authorisationImage, wo_worked_time, wo_worked_hour, wo_speciality_id, timestamp, attachments } = wo;
    if (wo_worked_time || wo_worked_hour) {
      const data = {
        wo_worked_time: wo_worked_time ?? '',
        wo_worked_hour: wo_worked_hour ?? '',
        employee_id: wo.queued.employee_id,
        wo_employee_speciality_id: wo_speciality_id,
        timestamp: Number(timestamp),
      };
      await sync_fa.add({ type: 'employee', wo_id, data });
    }
    if (authorisationImage) await sync_fa.add({ type: 2, data_URI: authorisationImage, wo_id, asset_id: 0 });
    await sync_attachment.add(...attachments.map((file) => attachmentEntry(file, 'wo', wo_id)));
  };
}

function entriesOf(items: Item[]): object[] {
  return items.map(({ entry }) => unqueued(entry));
}
