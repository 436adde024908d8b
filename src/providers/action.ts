import { inject } from '@angular/core';
import { DialogProvider } from './dialog-provider';
import { OpenPage } from './navigation/open-page';

/**
 * Work that one tap starts and a second tap must not repeat: its button is off while `busy`. What fails is
 * reported, and gives undefined. It doesn't start while the screen holds a number that can't be read. Made as a
 * screen's field.
 */
export class Action {
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly page = inject(OpenPage, { optional: true });

  busy = false;

  /** With a text (a translation key) the screen is covered while the work runs. */
  async run<Result>(work: () => Promise<Result>, loadingText?: string): Promise<Result | undefined> {
    if (this.busy || this.isHeldUp()) return undefined;
    this.busy = true;
    // The cover shows that it goes on.
    if (loadingText && this.page) this.page.tapped = undefined;
    try {
      const running = work();
      this.page?.track(running);
      return await (loadingText ? this.dialogCtrl.whileLoading(running, loadingText) : running);
    } catch (failure) {
      this.dialogCtrl.handle_error(failure);
      return undefined;
    } finally {
      this.busy = false;
    }
  }

  private isHeldUp(): boolean {
    const [unreadable] = this.page?.unreadable ?? [];
    if (!unreadable) return false;
    const [field, text] = unreadable;
    void field.setFocus();
    void this.dialogCtrl.presentToast(this.dialogCtrl.text('NOT_A_NUMBER', { text }));
    return true;
  }
}
