import { DestroyRef, inject } from '@angular/core';
import { DialogProvider } from '../../providers/dialog-provider';
import { isOffline, RequestFailure } from '../../providers/server/request-failure';
import { RunningSaves } from '../../providers/running-saves';

/** After so long without an answer the user is told so, and may ask again. */
const PATIENCE = 15_000;

/**
 * A record that the server gives, as a screen shows it: what a `PagedList` is for rows. Made as a screen's field;
 * `<load-state>` stands in the record's place until it is there. What edits, prints or decides is offered only with a
 * `value`, and the way back is never barred.
 */
export class LoadedRecord<Value> {
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly saves = inject(RunningSaves);
  private readonly destroyRef = inject(DestroyRef);

  /** Stays while it is loaded again, and when that fails. */
  value?: Value;
  busy = false;
  /** Why there is no record to show: a translation key or the server's own text. */
  failure = '';
  /** Each load makes the answers of the earlier ones void: they tell what was before an edit. */
  private current = 0;

  /** With a name for `RunningSaves` the record is read again once what its form was still saving has ended. */
  constructor(
    private readonly request: () => Promise<Value>,
    private readonly savedAs?: () => string,
  ) {}

  async load(): Promise<void> {
    const current = ++this.current;
    this.busy = true;
    this.failure = '';
    const impatient = setTimeout(() => {
      if (current === this.current) this.failure = 'NO_ANSWER_YET';
    }, PATIENCE);
    try {
      await this.read(current);
      if (await this.isOld(current)) await this.read(current);
    } catch (failure) {
      if (current === this.current) this.fail(failure);
    } finally {
      clearTimeout(impatient);
      if (current === this.current) this.busy = false;
    }
  }

  private async read(current: number): Promise<void> {
    const value = await this.request();
    if (current !== this.current) return;
    this.value = value;
    this.failure = '';
  }

  private async isOld(current: number): Promise<boolean> {
    if (!this.savedAs || current !== this.current) return false;
    const hasWaited = await this.saves.ended(this.savedAs());
    return hasWaited && current === this.current && !this.destroyRef.destroyed;
  }

  private fail(failure: unknown): void {
    const isKnown = failure instanceof RequestFailure;
    if (isKnown && failure.ended) return;
    this.failure = isOffline(failure) ? 'NO_NETWORK' : this.dialogCtrl.errorText(isKnown ? failure : {});
    // An expired login ends the session, and a fault of the app belongs into the console.
    if (!isKnown || failure.code === 401) this.dialogCtrl.handle_error(failure);
    else if (this.value !== undefined && isOffline(failure)) void this.dialogCtrl.presentToast('NO_NETWORK');
    else if (this.value !== undefined) this.dialogCtrl.handle_error(failure);
  }
}
