import { inject, Injectable } from '@angular/core';
import { DeviceStorage } from '../device-storage';
import { SessionEnd } from '../session/session-end';

interface Entry {
  reply: unknown;
  group: string;
  expires: number;
}

const PREFIX = 'cache ';

/**
 * Replies that may be shown again for a while, also after a restart. A key names user and server, so nobody sees
 * another's lists; failures never get in.
 */
@Injectable({ providedIn: 'root' })
export class ResponseCache {
  private readonly storage = inject(DeviceStorage);
  private readonly entries = new Map<string, Entry>();
  private readonly restored = this.restore();
  private removals = 0;

  constructor() {
    inject(SessionEnd).add(() => void this.remove(() => true));
  }

  /** The kept reply, else the answer of the request, which is kept for the given number of seconds. */
  async get<Reply>(key: string, group: string, seconds: number, request: () => Promise<Reply>): Promise<Reply> {
    await this.restored;
    const entry = this.entries.get(key);
    // Screens change their rows in place: each gets its own.
    if (entry && entry.expires > Date.now()) return structuredClone(entry.reply) as Reply;
    const { removals } = this;
    const reply = await request();
    // It may show what was before the change for which the lists were dropped.
    if (removals !== this.removals) return reply;
    const fresh = { reply: structuredClone(reply), group, expires: Date.now() + seconds * 1000 };
    this.entries.set(key, fresh);
    void this.storage.set(PREFIX + key, fresh);
    return reply;
  }

  clearGroup(group: string): Promise<void> {
    return this.remove((entry) => entry.group === group);
  }

  /** Drops what an earlier user or server has left: all replies whose key doesn't begin so. */
  keepOnly(owner: string): Promise<void> {
    return this.remove((_, key) => !key.startsWith(owner));
  }

  private async restore(): Promise<void> {
    const keys = (await this.storage.keys().catch(() => [])).filter((key) => key.startsWith(PREFIX));
    const entries = await Promise.all(keys.map((key) => this.storage.get<Entry>(key)));
    entries.forEach((entry, i) => entry && this.entries.set(keys[i].slice(PREFIX.length), entry));
    await this.drop(({ expires }) => expires <= Date.now());
  }

  private async remove(matches: (entry: Entry, key: string) => boolean): Promise<void> {
    this.removals++;
    await this.restored;
    await this.drop(matches);
  }

  private async drop(matches: (entry: Entry, key: string) => boolean): Promise<void> {
    const keys = [...this.entries].filter(([key, entry]) => matches(entry, key)).map(([key]) => key);
    for (const key of keys) this.entries.delete(key);
    await Promise.all(keys.map((key) => this.storage.remove(PREFIX + key)));
  }
}
