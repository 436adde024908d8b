import { inject, Injectable } from '@angular/core';
import { DialogProvider } from '../../../providers/dialog-provider';
import { TaskProvider } from '../../../providers/offline/task-provider';
import { WorkOrderExecution } from './execution';

/** Adds to the running feedback of the work order, with and without network. */
@Injectable()
export class FeedbackRecorder {
  private readonly execution = inject(WorkOrderExecution);
  private readonly taskCtrl = inject(TaskProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private lastSave = Promise.resolve();
  /** What the server has refused to take about an asset. */
  private readonly refused = new Map<string, string>();

  /** Saves what is typed, behind what is on its way. Fails when the server refuses it: then it is in the field again. */
  saveNew(): Promise<void> {
    const send = () => this.sendNew();
    return (this.lastSave = this.lastSave.then(send, send));
  }

  /** Fails when the server refuses it. */
  async saveFeedback(text: string): Promise<void> {
    const isSaved = await this.taskCtrl.saveFeedback(this.execution.wo_id, text);
    if (isSaved) void this.dialogCtrl.presentToast('SUCCESSFULLY_SAVED');
    else if (this.taskCtrl.nbToSync() === 1) this.taskCtrl.tellNoNetwork();
  }

  /** A quick word about one of the work order's assets, given as "code name". */
  async recordFeedback(asset: string): Promise<void> {
    const { dialogCtrl, refused } = this;
    const last = refused.get(asset);
    const answer = await dialogCtrl.stdPrompt('FEEDBACK', 'INPUT_ASSET_FEEDBACK', 'SAVE', 'CANCEL', '', last);
    if (!answer) return;
    refused.delete(asset);
    try {
      await this.saveFeedback(`${asset}: ${answer.inputted_text}`);
    } catch (failure) {
      refused.set(asset, answer.inputted_text);
      dialogCtrl.handle_error(failure);
    }
  }

  private async sendNew(): Promise<void> {
    const { execution } = this;
    const text = execution.newFeedback;
    if (!text) return;
    execution.newFeedback = '';
    try {
      await this.saveFeedback(text);
    } catch (failure) {
      execution.newFeedback = [text, execution.newFeedback].filter(Boolean).join('\n');
      throw failure;
    }
  }
}
