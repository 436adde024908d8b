import { inject, Injectable } from '@angular/core';
import { Subject } from 'rxjs';
import { BrowserTabs } from '../../platform/browser-tabs';
import { AttachmentProvider } from '../records/attachment-provider';
import { AuthProvider } from '../session/auth-provider';
import { DialogProvider } from '../dialog-provider';
import { Data, EamServer, Written } from '../server/eam-server';
import { ChangedMeanwhile, RequestFailure } from '../server/request-failure';
import { SessionEnd } from '../session/session-end';
import { Arrivals } from './arrivals';
import { attachmentEntry, Id, isIn, Queued, Waiting } from './entries';
import { FINISHED } from './lay-entry';
import { NewWorkOrder, workSince } from './new-work-order';
import { Outbox } from './outbox';
import { QueueRequests } from './queue-requests';
import { endsSession, isRefusal } from './refusal';
import { WorkOrderCopies } from './work-order-copies';

/** So long a screen waits for a server that is silent. Then it lets go, and the work goes on without it. */
export const PATIENCE = 5_000;
/** And so long on a slow line: the phone asks the server twice when it sends something for the first time. */
const LONG_PATIENCE = 10_000;
/** Even if other answers come. */
const LONGEST = 15_000;
/** And so long after one has waited in vain, until answers are quick again. */
const SHORT_PATIENCE = 1_000;

/** An entry that the server has, and what it said to it. */
export interface Accepted {
  entry: Waiting;
  reply: unknown;
}

/** One way through what waits: on the way to a tap's own request, or a whole sync. */
export interface Round {
  /** What the server wouldn't take this time. */
  readonly refused: Set<Waiting>;
  request<Reply>(entries: readonly Waiting[], send: () => Promise<Reply>): Promise<Reply>;
  answered?(entries: readonly Waiting[], answer: unknown): void;
}

/** Where an entry was made. */
interface Screen {
  waits: boolean;
  /** It gets the refusal, however late. */
  isTold?: true;
}

/** What is sent one after another. */
interface Lane {
  last: Promise<unknown>;
  /** How often the server wasn't reached. */
  failures: number;
  /** How often it has refused what a screen had just entered. */
  refusals: number;
}

/**
 * Brings the outbox to the server. The entries of one work order leave in the order in which they were made, also when
 * the screen sends the newest itself; work orders and files go side by side. An answer settles its own entries and what
 * is older for the same subject, never what is newer.
 */
@Injectable({ providedIn: 'root' })
export class Delivery {
  private readonly outbox = inject(Outbox);
  private readonly requests = inject(QueueRequests);
  private readonly copies = inject(WorkOrderCopies);
  private readonly arrivals = inject(Arrivals);
  private readonly tabs = inject(BrowserTabs);
  private readonly attCtrl = inject(AttachmentProvider);
  private readonly auth = inject(AuthProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly lanes = new Map<string, Lane>();
  private session = 0;
  private patience = PATIENCE;
  /** The last one has waited in vain. */
  private isSilent = false;
  /** The last one that a screen has let go only takes long: the server answers. */
  isSlow = false;
  /** When the server has answered last, whatever it was asked. */
  private heardAt = 0;

  /** Told before the entry leaves the outbox. */
  readonly accepted = new Subject<Accepted>();

  constructor() {
    inject(SessionEnd).add(() => this.session++);
    inject(EamServer).answers.subscribe((time) => {
      this.heardAt = Date.now();
      if (time >= LONG_PATIENCE) return;
      this.patience = Math.min(Math.max(PATIENCE, 3 * time), LONG_PATIENCE);
      this.isSilent = false;
    });
  }

  /**
   * Sends new entries by their screen's own request, behind all that still waits for the same work order. Undefined
   * when there is no answer for now: then they wait. A refusal is the caller's, whose screen still holds what the user
   * did; with `keeps`, or once the screen has let go, it is reported, and the entries wait with the reason. `late` gets
   * the answer that comes after the screen has let go.
   */
  async send<Reply>(
    entries: readonly Waiting[],
    request: () => Promise<Reply>,
    keeps = false,
    late?: (reply: Reply) => void,
  ): Promise<Reply | undefined> {
    const screen: Screen = { waits: true };
    const letGo = () => {
      this.outbox.setFresh(entries, false);
      return this.outbox.replaceOlder(entries);
    };
    this.outbox.setFresh(entries, true);
    this.isSlow = false;
    const answer = this.attempt(entries, request, (refusal) => this.takeBack(entries, refusal, keeps, screen))
      .then((reply) => {
        if (reply !== undefined && !screen.waits) late?.(reply);
        return reply;
      })
      .catch((failure: unknown) => this.fail(entries, failure, keeps, screen))
      .finally(letGo);
    let stopWaiting!: () => void;
    const silence = new Promise<undefined>((resolve) => {
      stopWaiting = this.whenSilent(this.isSilent ? SHORT_PATIENCE : this.patience, () => {
        if (screen.isTold) return;
        screen.waits = false;
        this.isSlow = this.heardAt + this.patience > Date.now();
        // A large file tells nothing of the next tap.
        this.isSilent ||= !keeps && !this.isSlow;
        void letGo();
        resolve(undefined);
      });
    });
    return Promise.race([answer, silence]).finally(stopWaiting);
  }

  /** Runs a request that can't wait, behind all that waits for the work order. Fails when that can't be sent now. */
  inOrder<Reply>(wo_id: Id, request: () => Promise<Reply>): Promise<Reply> {
    return new Promise((resolve, reject) => {
      let isLate = false;
      const stopWaiting = this.whenSilent(this.patience, () => {
        isLate = true;
        reject(new RequestFailure({ timedOut: true }));
      });
      this.inTurn(laneOfOrder(wo_id), async () => {
        await this.sendOlder(laneOfOrder(wo_id));
        stopWaiting();
        if (!isLate) resolve(await request());
      }).catch((failure: unknown) => {
        stopWaiting();
        reject(failure as Error);
      });
    });
  }

  /**
   * For a decision, which counts on what was entered before it. Call the result in the decision's turn: it fails when
   * the server has refused some of that meanwhile.
   */
  countOnEntries(wo_id: Id): () => void {
    const lane = this.lane(laneOfOrder(wo_id));
    const { refusals } = lane;
    return () => {
      if (lane.refusals !== refusals) throw new ChangedMeanwhile('CHAT_P.NOT_SENT');
    };
  }

  /**
   * Runs the work once all is done that the lane has begun before. When the server wasn't reached in the meantime, what
   * has waited for its turn fails like that, unless it `insists`: it would only wait as long again.
   */
  inTurn<Result>(name: string, work: () => Promise<Result>, insists = false): Promise<Result> {
    const lane = this.lane(name);
    const { failures } = lane;
    const { session } = this;
    const begin = async () => {
      if (session !== this.session) throw new RequestFailure({ ended: true });
      if (failures !== lane.failures && !insists) throw new RequestFailure({ status: 0 });
      try {
        return await work();
      } catch (failure) {
        if (!isRefusal(failure)) lane.failures++;
        throw failure;
      }
    };
    const turn = lane.last.then(() => this.tabs.whileAlone(begin, () => this.outbox.refresh()));
    lane.last = turn.catch(() => undefined);
    return turn;
  }

  /** Sends what is due of a lane, as much at a time as can go together. */
  async drain(
    name: string,
    isDue: (entry: Waiting) => boolean,
    carry: (entries: Waiting[]) => Promise<void>,
  ): Promise<void> {
    const { session } = this;
    for (;;) {
      if (session !== this.session) throw new RequestFailure({ ended: true });
      const due = this.outbox.entries.filter((entry) => laneOf(entry) === name && isDue(entry));
      if (!due.length) return;
      await carry(this.requests.together(due));
    }
  }

  /**
   * One request. What is refused stays with the reason and holds nothing up; a batch is halved until what can't be taken
   * stands alone. Any other failure is thrown.
   */
  async deliver(entries: readonly Waiting[], round: Round): Promise<void> {
    let reply: unknown;
    try {
      if (entries.some(({ queued }) => queued.seen)) {
        const overtaken = await round.request(entries, () => this.arrivals.overtaken(entries));
        const late = overtaken.filter(comesTooLate);
        await this.outbox.remove(late);
        for (const entry of late) {
          const wo_id = String(entry.queued.wo_id);
          const reason = this.dialogCtrl.text('WO_IS_ALREADY_FINISHED', { wo_id });
          round.answered?.([entry], new ChangedMeanwhile(reason));
        }
        const open = overtaken.filter((entry) => !late.includes(entry));
        if (open.length) await this.stop(open);
        entries = entries.filter((entry) => !overtaken.includes(entry));
        if (!entries.length) return;
      }
      for (const entry of entries) if (isIn(entry, 'sync_new_wo')) await this.noteSending(entry);
      const send = () =>
        this.outbox.whileOnTheWay(entries, () => this.arrivals.send(entries, (left) => this.requests.send(left)));
      reply = await round.request(entries, send);
    } catch (failure) {
      if (!isRefusal(failure)) {
        await this.dropOutdated(entries);
        throw failure;
      }
      // A server that doesn't know the request won't know it for fewer entries.
      if (entries.length < 2 || [405, 501].includes(failure.status)) {
        await this.refuse(entries, failure);
        for (const entry of entries) round.refused.add(entry);
        return round.answered?.(entries, failure);
      }
      const half = Math.ceil(entries.length / 2);
      await this.deliver(entries.slice(0, half), round);
      return this.deliver(entries.slice(half), round);
    }
    await this.settle(entries, reply, () => round.answered?.(entries, reply));
  }

  /** Why the server didn't take something, in the user's language. */
  reasonOf(refusal: RequestFailure): string {
    // What a server says when it breaks down is no text for the user.
    return refusal.status === 500 ? 'HTTP 500' : this.dialogCtrl.errorText(refusal);
  }

  private async attempt<Reply>(
    entries: readonly Waiting[],
    request: () => Promise<Reply>,
    refused: (refusal: RequestFailure) => Promise<void>,
  ): Promise<Reply | undefined> {
    const [first] = entries;
    const saved = this.outbox.save(first.queued.queue);
    return this.inTurn(laneOf(first), async () => {
      await saved;
      await this.sendOlder(laneOf(first), first);
      const due = entries.filter((entry) => this.outbox.has(entry));
      if (!due.length) return undefined;
      try {
        return await this.outbox.whileOnTheWay(due, async () => {
          const reply = await this.arrivals.send(due, request);
          await this.settle(due, reply);
          return reply;
        });
      } catch (failure) {
        if (!isRefusal(failure)) throw failure;
        // Before the next in turn could send it again.
        await refused(failure);
        return undefined;
      }
    });
  }

  /** Calls back unless the returned function is called before. A tap may take several answers, each in its time. */
  private whenSilent(patience: number, act: () => void): () => void {
    let timer: ReturnType<typeof setTimeout>;
    const end = Date.now() + LONGEST;
    const wait = (time: number) => {
      timer = setTimeout(() => {
        const left = Math.min(this.heardAt + this.patience, end) - Date.now();
        if (left > 0) wait(left);
        else act();
      }, time);
    };
    wait(patience);
    return () => clearTimeout(timer);
  }

  /** What was refused isn't tried at each tap, but for the statuses that lead to a new one. */
  private async sendOlder(name: string, newest?: Waiting): Promise<void> {
    const round: Round = { refused: new Set(), request: (_, send) => send() };
    const outdated = new Set(newest && this.outbox.outdatedBy([newest]));
    const isDue = (entry: Waiting) =>
      !round.refused.has(entry) &&
      (!newest || entry.queued.at < newest.queued.at) &&
      (outdated.has(entry) ? isIn(entry, 'sync_status') : !entry.queued.refusal);
    const carry = (entries: Waiting[]) => this.deliver(entries, round);
    if (name && this.outbox.entries.some((entry) => laneOf(entry) === UNKNOWN && isDue(entry))) {
      await this.inTurn(UNKNOWN, () => this.drain(UNKNOWN, isDue, carry));
    }
    await this.drain(name, isDue, carry);
  }

  /** Without an answer they wait; the end of a session is the screen's to tell. */
  private async fail(
    entries: readonly Waiting[],
    failure: unknown,
    keeps: boolean,
    screen: Screen,
  ): Promise<undefined> {
    if (isRefusal(failure)) throw failure;
    await this.dropOutdated(entries);
    if (!screen.waits) return undefined;
    if (keeps) this.dialogCtrl.handle_error(failure);
    else if (endsSession(failure) || !(failure instanceof RequestFailure)) throw failure;
    return undefined;
  }

  /** Fails with the refusal when the screen is to tell it, and the entries are gone. */
  private async takeBack(
    entries: readonly Waiting[],
    refusal: RequestFailure,
    keeps: boolean,
    screen: Screen,
  ): Promise<void> {
    // The user has changed his mind since.
    const outdated = entries.filter((entry) => this.outbox.newerThan(entry).length);
    await this.outbox.remove(outdated);
    if (outdated.length === entries.length) return;
    this.lane(laneOf(entries[0])).refusals++;
    if (screen.waits && !keeps && refusal.status < 500) {
      screen.isTold = true;
      await this.outbox.remove(entries);
      throw refusal;
    }
    const isChanged = refusal instanceof ChangedMeanwhile;
    // What stands there now has to show: a tap can be made once more, what was typed or measured can't.
    if (isChanged && entries.every(isTap)) await this.outbox.remove(entries);
    else {
      await (isChanged ? this.stop(entries) : this.refuse(entries, refusal));
      refusal.message = `${this.dialogCtrl.text(refusal.message)}\n\n${this.dialogCtrl.text('KEPT_FOR_SYNC')}`;
    }
    this.dialogCtrl.handle_error(refusal);
  }

  /** The user decides whether they go over what a colleague has changed. */
  private async stop(entries: readonly Waiting[]): Promise<void> {
    for (const { queued } of entries) queued.isStopped = true;
    await this.refuse(entries, new ChangedMeanwhile());
  }

  private async refuse(entries: readonly Waiting[], failure: RequestFailure): Promise<void> {
    const refusal = this.reasonOf(failure);
    for (const { queued } of entries) queued.refusal = refusal;
    await this.outbox.saveAll(entries);
  }

  private async settle(entries: readonly Waiting[], reply: unknown, settled?: () => void): Promise<void> {
    for (const entry of entries) {
      if (isIn(entry, 'sync_new_wo')) await this.addFollowing(entry, reply as Data<Written>);
      if (isIn(entry, 'sync_fa') && entry.type === 'employee')
        this.outbox.nameLine(entry.data, (reply as Data<Written>).data?.id);
    }
    await this.copies.lay(entries, reply);
    for (const entry of entries) this.accepted.next({ entry, reply });
    settled?.();
    await this.outbox.remove([...entries, ...this.outbox.outdatedBy(entries)]);
    for (const entry of entries) if (isIn(entry, 'sync_attachment')) void this.attCtrl.discard(entry.file);
  }

  /** The reply to an earlier attempt may have been lost: what was done since is told from this. */
  private async noteSending(entry: Queued<NewWorkOrder>): Promise<void> {
    if (entry.queued.sent) return;
    const { queued, ...wo } = entry;
    queued.sent = structuredClone(wo);
    await this.outbox.save('sync_new_wo');
  }

  /** What else was done on the new work order, and its files. They are kept before its own entry goes. */
  private async addFollowing(wo: Queued<NewWorkOrder>, { data }: Data<Written>): Promise<void> {
    const wo_id = data.id!;
    const { id, employee_id = this.auth.preferences.user.id } = wo.queued;
    const following = workSince(wo, wo_id, employee_id);
    following.push(...wo.attachments.map((file) => ['sync_attachment', attachmentEntry(file, 'wo', wo_id)] as const));
    const added = following.flatMap(([queue, entry], place) =>
      this.outbox.add(queue, [entry], { id: `${id}.${place}`, employee_id }),
    );
    await this.outbox.saveAll(added);
  }

  /** Of statuses each counts; the rest would only be overwritten by what is newer. */
  private async dropOutdated(entries: readonly Waiting[]): Promise<void> {
    const isOverwritten = (entry: Waiting) =>
      !isIn(entry, 'sync_status') &&
      this.outbox.newerThan(entry).some(({ queued }) => queued.queue === entry.queued.queue);
    await this.outbox.giveWay(entries.filter(isOverwritten));
  }

  private lane(name: string): Lane {
    const lane = this.lanes.get(name) ?? { last: this.outbox.ready, failures: 0, refusals: 0 };
    this.lanes.set(name, lane);
    return lane;
  }
}

const isTap = (entry: Waiting): boolean => isIn(entry, 'sync_status') || (isIn(entry, 'sync_task') && !entry.r);

/** A colleague has finished the work: no earlier status can take the place of that. */
const comesTooLate = (entry: Waiting): boolean => isIn(entry, 'sync_status') && Number(entry.queued.theirs) >= FINISHED;

/** Of tasks whose work order an earlier version hasn't noted. */
export const UNKNOWN = '';

const laneOfOrder = (wo_id: Id): string => `work order ${wo_id}`;

/** Files and new work orders depend on nothing else that waits. */
export function laneOf({ queued }: Waiting): string {
  if (queued.queue === 'sync_attachment' || queued.queue === 'sync_new_wo') return queued.id;
  return queued.wo_id === undefined ? UNKNOWN : laneOfOrder(queued.wo_id);
}
