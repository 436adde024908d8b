import { inject } from '@angular/core';
import { AuthProvider } from '../auth-provider';
import { DeviceStorage } from '../device-storage';
import { DialogProvider } from '../dialog-provider';
import { isOffline, RequestFailure } from '../request-failure';
import { ServiceUrlProvider } from '../service-url-provider';

/** What the queue keeps beside an entry; it never travels. */
export interface Origin {
  /** The only server that the entry may go to. */
  server: string;
  /** Who made it. */
  employee_id: number;
  /** Why the server didn't take it. */
  refusal?: string;
}

export type Queued<Entry> = Entry & { queued: Origin };

/** The entry as it travels. */
export function unqueued<Entry extends object>({ queued, ...entry }: Queued<Entry>): Omit<Entry, 'queued'> {
  return entry;
}

/**
 * Work that waits for the server, in the order in which it was done. Every change is on the device before its
 * promise settles. It shows the entries for the chosen server; those for another wait until that one is chosen.
 */
export class OfflineQueue<Entry extends object> implements Iterable<Queued<Entry>> {
  private readonly storage = inject(DeviceStorage);
  private readonly serviceURL = inject(ServiceUrlProvider);
  private readonly auth = inject(AuthProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private all: Queued<Entry>[] = [];
  /** Entries that their own screen is sending. */
  private readonly sending = new WeakSet<object>();
  private isKept = true;

  /** Settled once the stored entries are back. */
  readonly ready: Promise<void>;

  /** An entry takes the place of an older one that `replaces` it is told of. `gone` hears of those that have left. */
  constructor(
    private readonly key: string,
    private readonly replaces: (newer: Entry, older: Entry) => boolean = () => false,
    private readonly gone: (entry: Entry) => void = () => undefined,
  ) {
    this.ready = this.load();
  }

  get entries(): Queued<Entry>[] {
    return this.all.filter((entry) => entry.queued.server === this.serviceURL.purl && !this.sending.has(entry));
  }

  get length(): number {
    return this.entries.length;
  }

  [Symbol.iterator](): Iterator<Queued<Entry>> {
    return this.entries.values();
  }

  async add(...entries: Entry[]): Promise<void> {
    await this.ready;
    for (const entry of entries) this.settle(this.queued(entry));
    await this.store();
  }

  /**
   * Sends an entry at once. It is on the device meanwhile, and stays there when the server can't be reached: then
   * the reply is undefined. Other failures are the caller's, whose screen still holds what the user did; but the end
   * of a session takes the screen away, so the entry stays then too.
   */
  send<Reply>(entry: Entry, request: () => Promise<Reply>): Promise<Reply | undefined> {
    return this.sendAll([entry], request);
  }

  /** The same for entries that one request covers. */
  async sendAll<Reply>(entries: Entry[], request: () => Promise<Reply>): Promise<Reply | undefined> {
    await this.ready;
    const queued = entries.map((entry) => this.queued(entry));
    for (const entry of queued) this.sending.add(entry);
    this.all.push(...queued);
    await this.store();
    try {
      const reply = await request();
      await this.remove((older) => queued.some((entry) => older === entry || this.isOlder(entry, older)));
      return reply;
    } catch (failure) {
      if (isOffline(failure) || endsSession(failure)) for (const entry of queued) this.settle(entry);
      else this.all = this.all.filter((other) => !queued.includes(other));
      await this.store();
      if (isOffline(failure)) return undefined;
      throw failure;
    } finally {
      for (const entry of queued) this.sending.delete(entry);
    }
  }

  async remove(gone: (entry: Queued<Entry>) => boolean): Promise<void> {
    await this.ready;
    const left = this.all.filter((entry) => !gone(entry));
    if (left.length === this.all.length) return;
    const removed = this.all.filter((entry) => !left.includes(entry));
    this.all = left;
    await this.store();
    removed.forEach(this.gone);
  }

  /** Gives up what waits for the chosen server. */
  clear(): Promise<void> {
    const given = new Set(this.entries);
    return this.remove((entry) => given.has(entry));
  }

  /** Keeps what was changed in the entries themselves. On a full device they wait on as long as the app runs. */
  async store(): Promise<void> {
    try {
      await this.storage.set(this.key, this.all);
      this.isKept = true;
    } catch (error) {
      console.debug(this.key, error);
      // Once is enough: a sync shortens the queue many times.
      if (this.isKept) void this.dialogCtrl.stdAlert('ALERT', 'NOT_KEPT_ON_DEVICE', 'CLOSE');
      this.isKept = false;
    }
  }

  private async load(): Promise<void> {
    await this.serviceURL.ready;
    this.all = (await this.storage.get<Queued<Entry>[]>(this.key)) ?? [];
  }

  /** A copy: what the screen changes later is another edit. */
  private queued(entry: Entry): Queued<Entry> {
    const queued = { server: this.serviceURL.purl, employee_id: this.auth.preferences.user.id };
    return { ...structuredClone(entry), queued };
  }

  /** Takes the place of an older entry, else its own. */
  private settle(entry: Queued<Entry>): void {
    const others = this.all.filter((other) => other !== entry);
    const older = others.findIndex((other) => this.isOlder(entry, other));
    if (older >= 0) this.all = others.with(older, entry);
    else if (others.length === this.all.length) this.all.push(entry);
  }

  private isOlder(entry: Queued<Entry>, other: Queued<Entry>): boolean {
    return !this.sending.has(other) && other.queued.server === entry.queued.server && this.replaces(entry, other);
  }
}

function endsSession(failure: unknown): boolean {
  return failure instanceof RequestFailure && (failure.ended || failure.code === 401);
}
