import { afterNextRender, Component, computed, inject, input, viewChild } from '@angular/core';
import { DateField } from '../../../components/date-field/date-field';
import { PickerRow } from '../../../components/picker-row/picker-row';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { SignaturePad } from '../../../components/signature-pad/signature-pad';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import type { NewWorkOrder } from '../../../providers/offline/new-work-order';
import { serverTime } from '../../../providers/server/server-time';
import { FAILURE_LEVELS } from '../failure/failure-levels';
import { feedbackEntry } from '../../../providers/offline/feedback-entry';
import { FeedbackPipe } from '../feedback.pipe';
import { StoppageRows, STOPPAGES } from '../stoppage-rows';
import { FailureCodeRow } from './failure-code-row';

/** The work on a work order that the server doesn't have yet: all of it goes into the record, and with it later. */
@Component({
  selector: 'queued-work',
  imports: [SCREEN_PARTS, FeedbackPipe, DateField, FailureCodeRow, PickerRow, SignaturePad, StoppageRows],
  templateUrl: './queued-work.html',
  styleUrl: './queued-work.css',
})
export class QueuedWork {
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly user = inject(AuthProvider).preferences.user;
  private readonly pad = viewChild.required(SignaturePad);

  readonly wo = input.required<NewWorkOrder>();

  readonly levels = FAILURE_LEVELS;
  readonly stoppages = STOPPAGES;
  newFeedback = '';

  /** The record itself, which changes in place, with what only the server's have. */
  protected readonly stoppage = computed<ReturnType<StoppageRows['wo']>>(() => {
    const wo = this.wo();
    return Object.assign(Object.create(wo), { type_type: 'CORR', wo_creation_time: wo.timestamp });
  });

  constructor() {
    afterNextRender(() => {
      const { authorisationImage } = this.wo();
      if (authorisationImage) void this.pad().show(authorisationImage);
    });
  }

  async updateWOstatus(status: 4 | 5): Promise<void> {
    const question = status === 5 ? 'SURE_START_WO' : 'SURE_ON_HOLD_WO';
    if (!(await this.dialogCtrl.stdConfirm('CONFIRM', question, 'OK', 'CANCEL'))) return;
    const wo = this.wo();
    wo.wo_status = status;
    if (status === 5) wo[wo.wo_start_time ? 'wo_last_start_time' : 'wo_start_time'] = serverTime();
  }

  saveFeedback(): void {
    if (!this.newFeedback.trim()) return;
    this.wo().wo_feedback += feedbackEntry(this.user.name, serverTime(), this.newFeedback);
    this.newFeedback = '';
  }

  /** Asks for hours and minutes; an empty field proposes the time that has passed. */
  async dw(): Promise<void> {
    const wo = this.wo();
    const field = 'wo_worked_hour';
    const pick = await this.navigation.openModal('ModalTimeInputPage', {
      field,
      current_value: wo[field],
      wo_type: 'CORR',
      wo_creation_time: wo.timestamp,
      wo_failure_time: wo.wo_failure_time,
      wo_schedule_time: '0',
      wo_worked_time: wo.wo_worked_time,
      wo_start_time: wo.wo_start_time,
      wo_last_start_time: wo.wo_last_start_time,
    });
    if (pick) wo[field] = pick.value;
  }

  acceptanceClear(): void {
    this.pad().clear();
  }

  async acceptanceSave(): Promise<void> {
    if (this.pad().isEmpty) return;
    if (!(await this.dialogCtrl.stdConfirm('CONFIRM', 'SURE_FINISH_WO', 'OK', 'CANCEL'))) return;
    const wo = this.wo();
    wo.wo_finish_time = serverTime();
    wo.authorisationImage = this.pad().toPicture();
    await this.navigation.pop();
  }
}
