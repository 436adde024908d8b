import { RequestFailure } from '../server/request-failure';
import { EditQueueName, isIn, QueueName, Waiting } from './entries';
import { Delivery, laneOf, Round, UNKNOWN } from './delivery';
import type { Outbox } from './outbox';
import { BATCH, QueueRequests } from './queue-requests';
import { isRefusal } from './refusal';

/** So many requests go side by side. Browsers open six connections to a server. */
const [EDITS, FILES] = [5, 2];

/** Lets so many works run at a time. */
class Gate {
  private busy = 0;
  private readonly waiting: (() => void)[] = [];

  constructor(private width: number) {}

  open(width: number): void {
    this.width = width;
    for (const go of this.waiting.splice(0)) go();
  }

  async pass<Result>(work: () => Promise<Result>): Promise<Result> {
    while (this.busy >= this.width) await new Promise<void>((go) => this.waiting.push(go));
    this.busy++;
    try {
      return await work();
    } finally {
      this.busy--;
      this.waiting.shift()?.();
    }
  }
}

/** What a lane has ready for a request that others can share. */
interface Load {
  entries: Waiting[];
  done: () => void;
  failed: (failure: unknown) => void;
}

/** Works off the outbox once, as the user has asked for: everything, or a part of it. */
export class SyncRun implements Round {
  /** What the server said last, or why the last entry is still there. */
  answer: unknown;
  /** The session is over: nothing more may be sent. */
  ended = false;
  readonly reasons = new Set<string>();
  readonly refused = new Set<Waiting>();
  private done = 0;
  private failure: unknown;
  /** The first edit tries out the connection, the others wait for its answer. */
  private readonly edits = new Gate(1);
  private readonly files = new Gate(FILES);
  private readonly loads: Record<'edits' | 'readings', Load[]> = { edits: [], readings: [] };
  private readonly carrying = new Set<Load[]>();
  /** Files that found no answer, and what came in its place. */
  private readonly lost = new Map<string, unknown>();

  constructor(
    private readonly delivery: Delivery,
    private readonly outbox: Outbox,
    private readonly requests: QueueRequests,
    private readonly includes: (entry: Waiting) => boolean,
  ) {}

  get progress(): { done: number; total: number } {
    return { done: this.done, total: this.done + this.left.length };
  }

  /** What comes while it runs goes along. */
  async start(): Promise<void> {
    await this.outbox.ready;
    for (let { left } = this; left.length; { left } = this) {
      const lanes = new Set(left.map(laneOf));
      // Tasks that an earlier version has kept may belong to any work order: single edits wait for them, as they did.
      const first = lanes.delete(UNKNOWN) ? this.work(UNKNOWN) : undefined;
      await Promise.all([first, ...[...lanes].map((name) => this.work(name, first))]);
      await pause();
    }
    // All else has gone through: the user may want to know what holds on.
    for (const [name, failure] of this.lost) {
      this.reasons.add(name);
      this.failure ??= failure;
    }
    if (this.lost.size) throw this.failure;
  }

  /** One queue, and what has to go before it; with nothing in it, the connection is tried out. */
  async tryOut(queue: EditQueueName): Promise<void> {
    await this.start();
    if (this.answer !== undefined) return;
    if (queue === 'sync_reading') await this.request([], () => this.requests.readings([]));
    else if (queue !== 'sync_attachment' && queue !== 'sync_fa') await this.request([], () => this.requests.sync([]));
  }

  async request<Reply>(entries: readonly Waiting[], send: () => Promise<Reply>): Promise<Reply> {
    const isFile = entries[0]?.queued.queue === 'sync_attachment';
    return (isFile ? this.files : this.edits).pass(async () => {
      if (this.ended) throw new RequestFailure({ ended: true });
      if (this.failure && !isFile) throw this.failure;
      try {
        const reply = await send();
        this.edits.open(EDITS);
        this.answer = reply;
        return reply;
      } catch (failure) {
        if (isRefusal(failure)) this.edits.open(EDITS);
        else if (!isFile) this.failure ??= failure;
        if (failure instanceof RequestFailure) {
          this.answer = failure.body ?? { status: failure.status, message: failure.message };
        }
        throw failure;
      }
    });
  }

  answered(entries: readonly Waiting[], answer: unknown): void {
    this.done += entries.length;
    if (isRefusal(answer)) this.reasons.add(this.delivery.reasonOf(answer));
  }

  private get left(): Waiting[] {
    return this.outbox.entries.filter((entry) => !this.refused.has(entry) && this.includes(entry));
  }

  /** What a screen is just sending follows in the next round, should it be left over. */
  private work(name: string, first?: Promise<void>): Promise<void> {
    const isDue = (entry: Waiting) => !this.refused.has(entry) && this.outbox.isWaiting(entry) && this.includes(entry);
    const send = () =>
      this.delivery.drain(name, isDue, async (entries) => {
        const kind = kindOf(entries[0].queued.queue);
        if (kind === 'file') return this.carryFile(entries);
        if (kind !== 'single') return this.share(this.loads[kind], entries);
        await first;
        return this.delivery.deliver(entries, this);
      });
    return this.delivery.inTurn(name, send, true);
  }

  /** A photo that finds no answer holds up nothing else, and is no reason to try all others. */
  private async carryFile(entries: Waiting[]): Promise<void> {
    try {
      if (this.lost.size < FILES) return await this.delivery.deliver(entries, this);
    } catch (failure) {
      if (isEnd(failure)) throw failure;
      for (const entry of entries) if (isIn(entry, 'sync_attachment')) this.lost.set(entry.name, failure);
    }
    for (const entry of entries) this.refused.add(entry);
  }

  /** Lanes that have something of this kind while a request is under way share the next one. */
  private share(loads: Load[], entries: Waiting[]): Promise<void> {
    return new Promise((done, failed) => {
      loads.push({ entries, done, failed });
      if (!this.carrying.has(loads)) void this.carry(loads);
    });
  }

  private async carry(loads: Load[]): Promise<void> {
    this.carrying.add(loads);
    await pause();
    while (loads.length) {
      let weight = 0;
      const end = loads.findIndex(({ entries }) => (weight += entries.filter(isHeavy).length) > BATCH);
      const together = loads.splice(0, end < 0 ? loads.length : end);
      try {
        await this.delivery.deliver(
          together.flatMap(({ entries }) => entries),
          this,
        );
        for (const { done } of together) done();
      } catch (failure) {
        for (const { failed } of together) failed(failure);
      }
    }
    this.carrying.delete(loads);
  }
}

const pause = () => new Promise((resolve) => setTimeout(resolve));

function kindOf(queue: QueueName): 'edits' | 'readings' | 'file' | 'single' {
  if (queue === 'sync_attachment') return 'file';
  if (queue === 'sync_reading') return 'readings';
  return queue === 'sync_fa' || queue === 'sync_new_wo' ? 'single' : 'edits';
}

/** The server limits these alone. */
const isHeavy = ({ queued }: Waiting): boolean => queued.queue === 'sync_task' || queued.queue === 'sync_reading';

const isEnd = (failure: unknown): boolean =>
  !(failure instanceof RequestFailure) || failure.ended || failure.code === 401;
