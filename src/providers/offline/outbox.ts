import { inject, Injectable } from '@angular/core';
import { Subject } from 'rxjs';
import { AuthProvider } from '../session/auth-provider';
import { DeviceStorage } from '../device-storage';
import { DialogProvider } from '../dialog-provider';
import { ServiceUrlProvider } from '../server/service-url-provider';
import {
  EmployeeLineEdit,
  Entries,
  Id,
  isIn,
  Origin,
  Queued,
  QueueName,
  QUEUES,
  subjectOf,
  unqueued,
  Waiting,
  workOrderOf,
} from './entries';

/** The writes of one queue: the one that runs, and the next, which takes along all that has changed until it starts. */
interface Writes {
  running: Promise<void>;
  next?: Promise<void>;
}

/**
 * All work that the server doesn't have, in the order in which it was done. An entry is here from the moment when the
 * user acts until the server has accepted that very entry. It shows the entries for the chosen server; those for
 * another wait until that one is chosen.
 */
@Injectable({ providedIn: 'root' })
export class Outbox {
  private readonly storage = inject(DeviceStorage);
  private readonly serviceURL = inject(ServiceUrlProvider);
  private readonly auth = inject(AuthProvider);
  private readonly dialogCtrl = inject(DialogProvider);

  private all: Waiting[] = [];
  /** On the device as it stands there, and gone from here: what another tab keeps or has sent is told from that. */
  private readonly kept = new Map<string, string>();
  private readonly gone = new Set<string>();
  private readonly writes = new Map<QueueName, Writes>();
  /** Entries whose screen still waits for the answer, and those that a request holds. */
  private readonly fresh = new WeakSet<object>();
  private readonly onTheWay = new WeakSet<object>();
  /** Their screen deals with them, and asks the user what to do. */
  private readonly held = new WeakSet<object>();
  /** The server's ids of lines that were made here: a form may have been opened before there was one. */
  private readonly lineIds = new Map<number, Id>();
  private last = 0;
  private isKept = true;

  /** Entries that have come or gone. */
  readonly changes = new Subject<readonly Waiting[]>();

  /** Settled once the stored entries are back. */
  readonly ready = this.serviceURL.ready
    .then(() => {
      for (const { queued } of this.all) queued.server ||= this.serviceURL.purl;
      return this.refresh();
    })
    .catch((error: unknown) => console.debug('The device keeps nothing', error));

  /** For the chosen server, in their order. */
  get entries(): Waiting[] {
    const { purl } = this.serviceURL;
    return this.all.filter((entry) => entry.queued.server === purl && !this.held.has(entry));
  }

  of<Name extends QueueName>(queue: Name): Queued<Entries[Name]>[] {
    return this.entries.filter((entry) => isIn(entry, queue));
  }

  has(entry: Waiting): boolean {
    return this.all.includes(entry);
  }

  /** False while the screen that made it still waits for the answer: that takes a moment, and is nothing to report. */
  isWaiting(entry: Waiting): boolean {
    return !this.fresh.has(entry);
  }

  /**
   * Takes in what the user does, a copy of it: what the screen changes later is another edit. What it outdates stays
   * until the server's word or the lack of one decides: if this is refused, that counts again.
   */
  add<Name extends QueueName>(
    queue: Name,
    given: readonly Entries[Name][],
    origin: Partial<Pick<Origin, 'wo_id' | 'id' | 'employee_id' | 'sent'>> = {},
  ): Queued<Entries[Name]>[] {
    // Named by its maker, it may be here from before the app was ended.
    if (this.all.some(({ queued }) => queued.id === origin.id)) return [];
    const { id: employee_id, code, name } = this.auth.preferences.user;
    const added = given.map((entry) => {
      const at = (this.last = Math.max(Date.now(), this.last + 1));
      const queued = {
        queue,
        id: `${at.toString(36)}${Math.random().toString(36).slice(2, 8)}`,
        at,
        server: this.serviceURL.purl,
        employee_id,
        by: { code, name },
        wo_id: workOrderOf(queue, { ...entry }),
        ...origin,
      };
      return { ...structuredClone(entry), queued };
    });
    for (const entry of added) if (isIn(entry, 'sync_fa') && entry.type === 'employee') this.identify(entry.data);
    this.all.push(...added);
    this.changes.next(added);
    return added;
  }

  /** Older entries for what these set. */
  outdatedBy(entries: readonly Waiting[]): Waiting[] {
    const ages = new Map(entries.map((entry) => [subjectOf(entry), entry.queued.at]));
    return this.entries.filter((older) => {
      const at = ages.get(subjectOf(older));
      return at !== undefined && older.queued.at < at && !this.onTheWay.has(older);
    });
  }

  /** Later entries for what this one sets. */
  newerThan(entry: Waiting): Waiting[] {
    const subject = subjectOf(entry);
    return this.entries.filter((later) => later.queued.at > entry.queued.at && subjectOf(later) === subject);
  }

  /** They wait now, in the place of what they outdate. Of statuses each counts. */
  async replaceOlder(entries: readonly Waiting[]): Promise<void> {
    const here = entries.filter((entry) => this.has(entry) && !isIn(entry, 'sync_status'));
    const queues = new Set(here.map(({ queued }) => queued.queue));
    await this.giveWay(this.outdatedBy(here).filter(({ queued }) => queues.has(queued.queue)));
  }

  /** What is newer stands for them now, also for what they may have made on the server. */
  async giveWay(entries: readonly Waiting[]): Promise<void> {
    for (const entry of entries) {
      for (const { queued } of this.newerThan(entry)) queued.before ??= entry.queued.before;
    }
    await this.remove(entries);
  }

  /** The server has the new line: all that is said of it belongs to that. */
  nameLine({ timestamp }: EmployeeLineEdit, id?: Id | null): void {
    if (!id || !timestamp) return;
    this.lineIds.set(timestamp, id);
    for (const edit of this.of('sync_fa')) if (edit.type === 'employee') this.identify(edit.data);
  }

  private identify(line: EmployeeLineEdit): void {
    const id = this.lineIds.get(line.timestamp ?? 0);
    if (id) line.wo_employee_id ??= id;
  }

  /** Settled once the device has forgotten them, too. */
  async remove(entries: readonly Waiting[]): Promise<void> {
    await this.saveAll(this.take(entries));
  }

  /** Kept on the device, but not sent by anybody else. */
  hold(entries: readonly Waiting[]): void {
    for (const entry of entries) this.held.add(entry);
  }

  release(entries: readonly Waiting[]): void {
    for (const entry of entries) this.held.delete(entry);
    this.changes.next(entries);
  }

  /** Whether a captured file is still needed, for whatever server. */
  namesFile(name: string): boolean {
    return this.all.some(
      (entry) =>
        (isIn(entry, 'sync_attachment') && entry.file === name) ||
        (isIn(entry, 'sync_new_wo') && entry.attachments.some((file) => file.name === name)),
    );
  }

  /** The screen that made them waits for the answer, or has let go. */
  setFresh(entries: readonly Waiting[], isFresh: boolean): void {
    for (const entry of entries) this.fresh[isFresh ? 'add' : 'delete'](entry);
  }

  /** Nothing may take the place of what a request holds: the server may have it already. */
  async whileOnTheWay<Reply>(entries: readonly Waiting[], request: () => Promise<Reply>): Promise<Reply> {
    for (const entry of entries) this.onTheWay.add(entry);
    try {
      return await request();
    } finally {
      for (const entry of entries) this.onTheWay.delete(entry);
    }
  }

  /** Settled once the device holds the queue as it is now. */
  save(queue: QueueName): Promise<void> {
    const writes = this.writes.get(queue) ?? { running: this.ready };
    this.writes.set(queue, writes);
    return (writes.next ??= writes.running.then(() => {
      writes.next = undefined;
      return (writes.running = this.write(queue));
    }));
  }

  /** Settled once the device holds the queues of these entries as they are now. */
  async saveAll(entries: readonly Waiting[]): Promise<void> {
    await Promise.all([...new Set(entries.map(({ queued }) => queued.queue))].map((queue) => this.save(queue)));
  }

  /** Reads what another tab has added or sent. */
  async refresh(): Promise<void> {
    const stored = await Promise.all(QUEUES.map((queue) => this.storage.get<Partial<Waiting>[]>(queue)));
    QUEUES.forEach((queue, at) => {
      this.note(this.merge(queue, stored[at] ?? []));
    });
  }

  /** On a full device they wait on as long as the app runs. */
  private async write(queue: QueueName): Promise<void> {
    try {
      let written: Waiting[] = [];
      await this.storage.update<Partial<Waiting>[]>(queue, (stored = []) => {
        this.merge(queue, stored);
        return (written = this.listed(queue));
      });
      this.note(written);
      this.isKept = true;
    } catch (error) {
      console.debug(queue, error);
      // Once is enough: a sync shortens the queue many times.
      if (this.isKept) void this.dialogCtrl.stdAlert('ALERT', 'NOT_KEPT_ON_DEVICE', 'CLOSE');
      this.isKept = false;
    }
  }

  private note(entries: readonly Waiting[]): void {
    for (const entry of entries) this.kept.set(entry.queued.id, contentOf(entry));
  }

  private listed(queue: QueueName): Waiting[] {
    return this.all.filter(({ queued }) => queued.queue === queue);
  }

  private take(entries: readonly Waiting[]): Waiting[] {
    const taken = new Set(entries.filter((entry) => this.has(entry)));
    if (!taken.size) return [];
    for (const { queued } of taken) this.gone.add(queued.id);
    this.all = this.all.filter((entry) => !taken.has(entry));
    this.changes.next([...taken]);
    return [...taken];
  }

  /** Takes over what another tab has added to the stored list, and drops what it has taken from there. */
  private merge(queue: QueueName, list: Partial<Waiting>[]): Waiting[] {
    const stored = list.map((entry, at) => this.identified(queue, entry, at));
    const ids = new Set(stored.map(({ queued }) => queued.id));
    const here = new Set(this.listed(queue).map(({ queued }) => queued.id));
    const added = stored.filter(({ queued }) => !here.has(queued.id) && !this.gone.has(queued.id));
    // What was changed here after it was sent elsewhere has to follow.
    const sent = this.listed(queue).filter(
      (entry) => !ids.has(entry.queued.id) && this.kept.get(entry.queued.id) === contentOf(entry),
    );
    if (!added.length && !sent.length) return stored;
    this.all = [...this.all.filter((entry) => !sent.includes(entry)), ...added].sort(
      (a, b) => a.queued.at - b.queued.at,
    );
    this.last = Math.max(this.last, this.all.at(-1)?.queued.at ?? 0);
    this.changes.next([...sent, ...added]);
    return stored;
  }

  /** Entries of earlier versions have no identity; they come before all others, in the order in which they were sent. */
  private identified(queue: QueueName, entry: Partial<Waiting>, place: number): Waiting {
    const { queued } = entry;
    if (queued?.id) return entry as Waiting;
    const at = QUEUES.indexOf(queue) * 1e6 + place;
    const { t, timestamp } = entry as { t?: string; timestamp?: number };
    const origin = { queue, at, id: `${at} ${t ?? timestamp ?? ''}`, wo_id: workOrderOf(queue, { ...entry }) };
    return { ...entry, queued: { server: this.serviceURL.purl, ...queued, ...origin } } as Waiting;
  }
}

/** Only new work orders are written on where they wait. */
function contentOf(entry: Waiting): string {
  return isIn(entry, 'sync_new_wo') ? JSON.stringify(unqueued(entry)) : '';
}
