import { Component, inject, input } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { DialogProvider } from '../../../providers/dialog-provider';
import { EamServer, MOBILE } from '../../../providers/server/eam-server';
import { timesWritten } from '../../../providers/offline/feedback-entry';
import type { MaintenanceRequest } from '../request';
import { RequestValidation } from './request-validation';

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
            [disabled]="saving.busy"
            [(ngModel)]="validation.newFeedback"
          />
          <ion-button
            slot="end"
            [disabled]="validation.record.isChanging || !validation.newFeedback"
            (click)="saveFeedback()"
          >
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
  protected readonly validation = inject(RequestValidation);

  readonly mr = input.required<MaintenanceRequest>();
  readonly canWrite = input.required<boolean>();
  protected readonly saving = new Action();

  saveFeedback(): Promise<void> {
    return this.saving.run(() => this.send());
  }

  private async send(): Promise<void> {
    const { record, newFeedback: feedback } = this.validation;
    const path = `${MOBILE}/maintenance/work_orders_feedback/${this.mr().wo_id}`;
    const isSaved = await record.change({
      send: () => this.server.put(path, { feedback }, { timeout: 5_000 }),
      // The same may have been written before.
      about: ({ mr }) => timesWritten(feedback, mr.wo_feedback),
      hasArrived: (now, before) =>
        timesWritten(feedback, now.mr.wo_feedback) > timesWritten(feedback, before.mr.wo_feedback),
    });
    if (!isSaved) return;
    this.validation.newFeedback = '';
    void this.dialogCtrl.presentToast('SUCCESSFULLY_SAVED');
  }
}
