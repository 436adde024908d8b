import { inject, Injectable } from '@angular/core';
import { DeviceStorage } from './device-storage';
import { SessionEnd } from './session-end';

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

  constructor() {
    inject(SessionEnd).add(() => void this.remove(() => true));
  }

  /** The kept reply, else the answer of the request, which is kept for the given number of seconds. */
  async get<Reply>(key: string, group: string, seconds: number, request: () => Promise<Reply>): Promise<Reply> {
    await this.restored;
    const entry = this.entries.get(key);
    if (entry && entry.expires > Date.now()) return entry.reply as Reply;
    const reply = await request();
    const fresh = { reply, group, expires: Date.now() + seconds * 1000 };
    this.entries.set(key, fresh);
    void this.storage.set(PREFIX + key, fresh);
    return reply;
  }

  clearGroup(group: string): Promise<void> {
    return this.remove((entry) => entry.group === group);
  }

  private async restore(): Promise<void> {
    const keys = (await this.storage.keys().catch(() => [])).filter((key) => key.startsWith(PREFIX));
    for (const key of keys) {
      const entry = await this.storage.get<Entry>(key);
      if (entry) this.entries.set(key.slice(PREFIX.length), entry);
    }
    await this.remove(({ expires }) => expires <= Date.now());
  }

  private async remove(matches: (entry: Entry) => boolean): Promise<void> {
    const keys = [...this.entries].filter(([, entry]) => matches(entry)).map(([key]) => key);
    for (const key of keys) this.entries.delete(key);
    await Promise.all(keys.map((key) => this.storage.remove(PREFIX + key)));
  }
}
