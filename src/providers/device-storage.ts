import { inject, Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { del, get, keys, set, update } from 'idb-keyval';
import { LastingRecords } from '../platform/lasting-records';

/** The device's key-value storage. Requests are carried out in the order in which they are made. */
@Injectable({ providedIn: 'root' })
export class DeviceStorage {
  private readonly records = Capacitor.getPlatform() === 'ios' ? inject(LastingRecords) : undefined;

  constructor() {
    // A device that runs out of space may clear the database of whoever hasn't asked for this.
    void navigator.storage?.persist?.();
  }

  /** The stored value, or null for an absent key. */
  async get<T>(key: string): Promise<T | null> {
    return (await this.recordsFor(key)?.read<T>(key)) ?? (await get<T>(key)) ?? null;
  }

  async set(key: string, value: unknown): Promise<void> {
    const records = this.recordsFor(key);
    if (!records) return set(key, value);
    await records.write(key, value);
    // What an earlier version has left there.
    await del(key);
  }

  /** Reads and writes in one step, so that another tab of the browser can't come in between. */
  async update<T>(key: string, change: (stored: T | undefined) => T): Promise<void> {
    if (!this.recordsFor(key)) return update<T>(key, change);
    await this.set(key, change((await this.get<T>(key)) ?? undefined));
  }

  remove(key: string): Promise<void> {
    return this.recordsFor(key) ? this.set(key, null) : del(key);
  }

  /** Without the queues of the outbox. */
  async keys(): Promise<string[]> {
    return (await keys<string>()).filter((key) => !isQueue(key));
  }

  /** An iPhone short of space may clear the database all the same: work that waits for the server is in files there. */
  private recordsFor(key: string): LastingRecords | undefined {
    return isQueue(key) ? this.records : undefined;
  }
}

const isQueue = (key: string) => key.startsWith('sync_');
