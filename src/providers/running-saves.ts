import { Injectable } from '@angular/core';
import { ChangedMeanwhile, isOffline } from './server/request-failure';

/**
 * Saves that outlive their form, by the record that they belong to: whoever loads it meanwhile sees what was before, and
 * has to look again.
 */
@Injectable({ providedIn: 'root' })
export class RunningSaves {
  private readonly saves = new Map<string, Set<Promise<unknown>>>();
  private readonly counts = new Map<string, number>();

  run<Result>(record: string, save: Promise<Result>): Promise<Result> {
    const running = this.saves.get(record) ?? new Set();
    this.saves.set(record, running.add(save));
    const end = (failure?: unknown) => {
      if (!failure || isOffline(failure)) this.counts.set(record, this.count(record) + 1);
      running.delete(save);
      if (!running.size) this.saves.delete(record);
    };
    void save.then(() => end(), end);
    return save;
  }

  isRunning(record: string): boolean {
    return this.saves.has(record);
  }

  /** How many have ended: who has read the record before the last one shows what is old. */
  count(record: string): number {
    return this.counts.get(record) ?? 0;
  }

  /** A decision counts on those that run when it is made: it isn't sent once one of them has failed. */
  unlessFailed<Answer>(record: string, send: (answer: Answer) => Promise<unknown>): typeof send {
    let hasFailed = false;
    for (const save of this.saves.get(record) ?? []) save.catch(() => (hasFailed = true));
    return (answer) => (hasFailed ? Promise.reject(new ChangedMeanwhile('CHAT_P.NOT_SENT')) : send(answer));
  }

  /** Settled when all have ended; false at once when none runs. */
  async ended(record: string): Promise<boolean> {
    const running = this.saves.get(record);
    if (!running) return false;
    await Promise.allSettled(running);
    return true;
  }
}
