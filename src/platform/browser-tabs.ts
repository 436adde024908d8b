import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';

/** The tabs of one browser share what the device keeps. On a phone there is one app, which always has it to itself. */
@Injectable({ providedIn: 'root' })
export class BrowserTabs {
  private readonly locks = Capacitor.isNativePlatform() ? undefined : navigator.locks;
  private works = 0;
  private alone?: Promise<void>;
  private release: () => void = () => undefined;

  /** Runs the work while no other tab does any such. `gained` comes first whenever another one may have been at it. */
  async whileAlone<Result>(work: () => Promise<Result>, gained: () => Promise<void>): Promise<Result> {
    if (!this.locks) return work();
    this.works++;
    try {
      await (this.alone ??= this.gain(this.locks, gained));
      return await work();
    } finally {
      if (!--this.works) {
        this.release();
        this.alone = undefined;
      }
    }
  }

  private gain(locks: LockManager, gained: () => Promise<void>): Promise<void> {
    return new Promise((resolve, reject) => {
      void locks
        .request('outbox', () => {
          resolve(gained());
          return new Promise<void>((release) => (this.release = release));
        })
        .catch(reject);
    });
  }
}
