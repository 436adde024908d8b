import { Injectable } from '@angular/core';
import { del, get, keys, set, update } from 'idb-keyval';

/** The device's key-value storage. Requests are carried out in the order in which they are made. */
@Injectable({ providedIn: 'root' })
export class DeviceStorage {
  /** The stored value, or null for an absent key. */
  async get<T>(key: string): Promise<T | null> {
    return (await get<T>(key)) ?? null;
  }

  set(key: string, value: unknown): Promise<void> {
    return set(key, value);
  }

  /** Reads and writes in one step, so that another tab of the browser can't come in between. */
  update<T>(key: string, change: (stored: T | undefined) => T): Promise<void> {
    return update<T>(key, change);
  }

  remove(key: string): Promise<void> {
    return del(key);
  }

  keys(): Promise<string[]> {
    return keys<string>();
  }
}
