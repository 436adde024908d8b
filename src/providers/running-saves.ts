import { Injectable } from '@angular/core';
import { isOffline } from './server/request-failure';

/**
 * Saves that outlive their form, by the record that they belong to: whoever loads it meanwhile sees what was before, and
 * has to look again.
 */
@Injectable({ providedIn: 'root' })
export class RunningSaves {
  private readonly saves = new Map<string, Set<Promise<unknown>>>();
  /** Records that nobody has read since something was saved of them: what a screen still has of them is old. */
  readonly unread = new Set<string>();

  run<Result>(record: string, save: Promise<Result>): Promise<Result> {
    const running = this.saves.get(record) ?? new Set();
    this.saves.set(record, running.add(save));
    const end = (failure?: unknown) => {
      if (!failure || isOffline(failure)) this.unread.add(record);
      running.delete(save);
      if (!running.size) this.saves.delete(record);
    };
    void save.then(() => end(), end);
    return save;
  }

  /** Settled when all have ended; false at once when none runs. */
  async ended(record: string): Promise<boolean> {
    const running = this.saves.get(record);
    if (!running) return false;
    await Promise.allSettled(running);
    return true;
  }
}
