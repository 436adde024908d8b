import { inject, Injectable } from '@angular/core';
import { AuthProvider } from '../../../providers/auth-provider';
import { BasicDataProvider } from '../../../providers/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { EamServer, MOBILE } from '../../../providers/eam-server';
import { sameValue } from '../../../providers/same-value';
import { serverTime } from '../../../providers/server-time';
import { TaskProvider } from '../../../providers/task-provider';
import { feedbackEntry } from '../feedback-entry';
import type { WorkOrder } from '../work-order';

/** Adds to the running feedback of a work order, with and without network. */
@Injectable({ providedIn: 'root' })
export class FeedbackRecorder {
  private readonly server = inject(EamServer);
  private readonly taskCtrl = inject(TaskProvider);
  private readonly basicCtrl = inject(BasicDataProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly preferences = inject(AuthProvider).preferences;

  /** Fails when the server refuses it. */
  async saveFeedback(wo: WorkOrder, text: string): Promise<void> {
    const time = serverTime().slice(0, 16);
    const path = `${MOBILE}/maintenance/work_orders_feedback/${wo.wo_id}`;
    const reply = await this.taskCtrl.sync_feedback.send({ w: wo.wo_id, f: text, t: time }, () =>
      this.server.put<object>(path, { feedback: text }, { timeout: 5000 }),
    );
    const author = reply && this.basicCtrl.basic_data?.user?.name;
    wo.wo_feedback += feedbackEntry(author || this.preferences.user.name, time, text);
    if (reply) void this.dialogCtrl.presentToast('SUCCESSFULLY_SAVED');
    else if (this.taskCtrl.nbToSync() === 1) void this.dialogCtrl.presentToast('NO_NETWORK');
  }

  /** A quick word about one of the work order's assets, given as "code name". */
  async recordFeedback(wo: WorkOrder, asset: string): Promise<void> {
    const answer = await this.dialogCtrl.stdPrompt('FEEDBACK', 'INPUT_ASSET_FEEDBACK', 'SAVE', 'CANCEL');
    if (!answer) return;
    try {
      await this.saveFeedback(wo, `${asset}: ${answer.inputted_text}`);
    } catch (failure) {
      this.dialogCtrl.handle_error(failure);
    }
  }

  /** A work order fresh from the server lacks what still waits here; a copy from the device may have it. */
  addWaiting(wo: WorkOrder): void {
    for (const { w, f, t } of this.taskCtrl.sync_feedback) {
      const entry = feedbackEntry(this.preferences.user.name, t, f);
      if (sameValue(w, wo.wo_id) && !wo.wo_feedback.includes(entry)) wo.wo_feedback += entry;
    }
  }
}
