import { inject, Injectable } from '@angular/core';
import { DialogProvider } from '../../../providers/dialog-provider';
import { TaskProvider } from '../../../providers/offline/task-provider';

/** Adds to the running feedback of a work order, with and without network. */
@Injectable({ providedIn: 'root' })
export class FeedbackRecorder {
  private readonly taskCtrl = inject(TaskProvider);
  private readonly dialogCtrl = inject(DialogProvider);

  /** Fails when the server refuses it. */
  async saveFeedback(wo_id: number, text: string): Promise<void> {
    if (await this.taskCtrl.saveFeedback(wo_id, text)) void this.dialogCtrl.presentToast('SUCCESSFULLY_SAVED');
    else if (this.taskCtrl.nbToSync() === 1) void this.dialogCtrl.presentToast('NO_NETWORK');
  }

  /** A quick word about one of the work order's assets, given as "code name". */
  async recordFeedback(wo_id: number, asset: string): Promise<void> {
    const answer = await this.dialogCtrl.stdPrompt('FEEDBACK', 'INPUT_ASSET_FEEDBACK', 'SAVE', 'CANCEL');
    if (!answer) return;
    try {
      await this.saveFeedback(wo_id, `${asset}: ${answer.inputted_text}`);
    } catch (failure) {
      this.dialogCtrl.handle_error(failure);
    }
  }
}
