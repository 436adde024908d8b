import { inject } from '@angular/core';
import type { Entries, Id, Queued, QueueName } from './entries';
import { Outbox } from './outbox';

/** The entries of one kind that wait for the server. */
export class OfflineQueue<Name extends QueueName> implements Iterable<Queued<Entries[Name]>> {
  private readonly outbox = inject(Outbox);

  constructor(private readonly name: Name) {}

  get entries(): Queued<Entries[Name]>[] {
    return this.outbox.of(this.name).filter((entry) => this.outbox.isWaiting(entry));
  }

  get length(): number {
    return this.entries.length;
  }

  [Symbol.iterator](): Iterator<Queued<Entries[Name]>> {
    return this.entries.values();
  }

  /** For the next sync, without a try at the network. */
  async add(entries: Entries[Name][], wo_id?: Id): Promise<void> {
    const added = this.outbox.add(this.name, entries, wo_id === undefined ? {} : { wo_id });
    await Promise.all([this.outbox.replaceOlder(added), this.store()]);
  }

  remove(gone: (entry: Queued<Entries[Name]>) => boolean): Promise<void> {
    return this.outbox.remove(this.outbox.of(this.name).filter(gone));
  }

  /** Gives up what waits for the chosen server. */
  clear(): Promise<void> {
    return this.outbox.remove(this.entries);
  }

  /** Keeps what was changed in the entries themselves. */
  store(): Promise<void> {
    return this.outbox.save(this.name);
  }
}
