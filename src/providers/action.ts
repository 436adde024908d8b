import { inject } from '@angular/core';
import { DialogProvider } from './dialog-provider';

/**
 * Work that one tap starts and a second tap must not repeat: its button is off while `busy`. What fails is
 * reported, and gives undefined. Made as a screen's field.
 */
export class Action {
  private readonly dialogCtrl = inject(DialogProvider);

  busy = false;

  /** With a text (a translation key) the screen is covered while the work runs. */
  async run<Result>(work: () => Promise<Result>, loadingText?: string): Promise<Result | undefined> {
    if (this.busy) return undefined;
    this.busy = true;
    try {
      return await (loadingText ? this.dialogCtrl.whileLoading(work(), loadingText) : work());
    } catch (failure) {
      this.dialogCtrl.handle_error(failure);
      return undefined;
    } finally {
      this.busy = false;
    }
  }
}
