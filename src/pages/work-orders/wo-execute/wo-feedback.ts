import { Component, inject, viewChild } from '@angular/core';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { AttachmentList } from '../../../components/attachments/attachment-list';
import { CaptureBar, CaptureKind } from '../../../components/attachments/capture-bar';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { DeviceInfo } from '../../../platform/device-info';
import { Action } from '../../../providers/action';
import type { Attachment } from '../../../providers/records/attachment';
import { DialogProvider } from '../../../providers/dialog-provider';
import { attachmentEntry } from '../../../providers/offline/entries';
import { Outbox } from '../../../providers/offline/outbox';
import { sameValue } from '../../../providers/same-value';
import { TaskProvider } from '../../../providers/offline/task-provider';
import { WorkOrderExecution } from './execution';
import { FeedbackRecorder } from './feedback-recorder';
import { FeedbackPipe } from '../feedback.pipe';
import { RecordSection } from '../../../components/record-section/record-section';

/** What was written about the work, and photos, videos and recordings for it. */
@Component({
  selector: 'wo-feedback',
  imports: [SCREEN_PARTS, FeedbackPipe, AttachmentList, CaptureBar, RecordSection],
  templateUrl: './wo-feedback.html',
  styleUrl: './wo-feedback.css',
})
export class WorkOrderFeedback {
  protected readonly execution = inject(WorkOrderExecution);
  private readonly recorder = inject(FeedbackRecorder);
  private readonly taskCtrl = inject(TaskProvider);
  private readonly outbox = inject(Outbox);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly actionSheets = inject(ActionSheetController);
  private readonly isAndroid = inject(DeviceInfo).isAndroid;
  private readonly newFeedback_f = viewChild<IonTextarea>('newFeedback_f');

  protected readonly saving = new Action();

  protected readonly kinds: CaptureKind[] =
    this.execution.config.config_31 === '1' ? ['camera', 'video', 'audio'] : ['camera', 'library', 'video', 'audio'];

  protected get entries(): number | string {
    const { wo_feedback } = this.execution.wo;
    return wo_feedback && Math.max(1, wo_feedback.split('<hr>').length - 1);
  }

  async saveFeedback(): Promise<void> {
    if (!this.execution.newFeedback) return this.newFeedback_f()?.setFocus();
    await this.saving.run(() => this.recorder.saveNew());
  }

  /** Files on their way to the server. They join the work order's once it has them. */
  protected get captured(): Attachment[] {
    const { wo_id } = this.execution;
    return this.outbox
      .of('sync_attachment')
      .filter((entry) => sameValue(entry.queued.wo_id, wo_id) && !this.outbox.isWaiting(entry));
  }

  protected readonly upload = (file: Attachment): void => {
    const { wo_id } = this.execution;
    void this.taskCtrl.uploadFile(attachmentEntry(file, 'wo', wo_id), wo_id);
  };

  /** Only Android records long videos. */
  protected readonly askQuality = async (): Promise<number | undefined> => {
    if (!this.isAndroid) return 1;
    const sheet = await this.actionSheets.create({
      buttons: [
        { text: this.dialogCtrl.text('HIGH_QUALITY'), data: 1 },
        { text: this.dialogCtrl.text('LOW_QUALITY'), data: 0 },
        { text: this.dialogCtrl.text('CANCEL'), role: 'cancel' },
      ],
    });
    await sheet.present();
    return (await sheet.onDidDismiss<number>()).data;
  };
}
