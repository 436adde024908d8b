import { Component, inject, input } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Data, EamServer, MOBILE } from '../../../providers/server/eam-server';
import { LOOKUP, SentOnce } from '../../../providers/server/sent-once';
import { serverTime } from '../../../providers/server/server-time';
import { feedbackEntry, feedbackTexts } from '../../../providers/offline/feedback-entry';
import { type MaintenanceRequest, REQUESTS } from '../request';

/** What was written about the work; newer servers take more from here. */
@Component({
  selector: 'mr-feedback',
  imports: [SCREEN_PARTS],
  template: `
    <ion-list class="block">
      <ion-list-header>{{ 'FEEDBACK' | translate }}</ion-list-header>
      @if (mr().wo_feedback) {
        <ion-item>
          <ion-label><div [htmlText]="mr().wo_feedback"></div></ion-label>
        </ion-item>
      }
      @if (canWrite()) {
        <ion-item>
          <ion-textarea
            autoGrow
            [rows]="1"
            [placeholder]="'FEEDBACK' | translate"
            [attr.aria-label]="'FEEDBACK' | translate"
            [readonly]="savingFdbck.busy"
            [(ngModel)]="newFeedback"
          />
          <ion-button slot="end" [disabled]="savingFdbck.busy || !newFeedback" (click)="saveFeedback()">
            {{ 'SAVE' | translate }}
          </ion-button>
        </ion-item>
      }
    </ion-list>
  `,
})
export class RequestFeedback {
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly basicCtrl = inject(BasicDataProvider);
  private readonly auth = inject(AuthProvider);

  readonly mr = input.required<MaintenanceRequest>();
  readonly canWrite = input.required<boolean>();

  newFeedback = '';
  readonly savingFdbck = new Action();
  private readonly writing = new SentOnce((feedback: string) => this.isWritten(feedback));

  async saveFeedback(): Promise<void> {
    const [mr, feedback] = [this.mr(), this.newFeedback];
    await this.savingFdbck.run(async () => {
      const path = `${MOBILE}/maintenance/work_orders_feedback/${mr.wo_id}`;
      await this.writing.send(feedback, () => this.server.put(path, { feedback }, { timeout: 5_000 }));
      const author = this.basicCtrl.basic_data?.user?.name ?? this.auth.preferences.user.name;
      mr.wo_feedback = (mr.wo_feedback ?? '') + feedbackEntry(author, serverTime(), feedback);
      this.newFeedback = '';
      void this.dialogCtrl.presentToast('SUCCESSFULLY_SAVED');
    });
  }

  /** The same may have been written before. */
  private async isWritten(feedback: string): Promise<boolean> {
    const { data } = await this.server.get<Data<{ mr: MaintenanceRequest }>>(`${REQUESTS}/${this.mr().mr_id}`, LOOKUP);
    const times = ({ wo_feedback }: MaintenanceRequest) =>
      feedbackTexts(wo_feedback ?? '').filter(({ text }) => text === feedback).length;
    return times(data.mr) > times(this.mr());
  }
}
