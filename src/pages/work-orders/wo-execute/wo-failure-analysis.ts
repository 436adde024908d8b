import { Component, inject } from '@angular/core';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { FreefieldRow } from '../../../components/freefields/freefield-row';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Data, EamServer, Written } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { ERROR_MESSAGES, newErrorMessage } from '../../engineering/error-message';
import { FAILURE_LEVELS, FailureLevel } from '../failure/failure-levels';
import { WorkOrderExecution } from './execution';
import { isCodeMissing, isCommentMissing } from './failure-analysis';
import { FieldEdits } from './field-edits';
import { RecordSection } from '../../../components/record-section/record-section';

/** What failed, how, why, and what was done about it. */
@Component({
  selector: 'wo-failure-analysis',
  imports: [SCREEN_PARTS, FreefieldRow, IonSelect, IonSelectOption, RecordSection],
  providers: [FieldEdits],
  templateUrl: './wo-failure-analysis.html',
})
export class WorkOrderFailureAnalysis {
  protected readonly execution = inject(WorkOrderExecution);
  protected readonly edits = inject(FieldEdits);
  private readonly server = inject(EamServer);
  private readonly navigation = inject(Navigation);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly linking = new Action();
  private readonly newMessage = newErrorMessage();

  readonly f_impacts = inject(BasicDataProvider).basic_data?.f_impacts ?? [];
  protected readonly levels = FAILURE_LEVELS;
  protected readonly isCodeMissing = isCodeMissing;
  protected readonly isCommentMissing = isCommentMissing;

  /** What is still to be filled in, else what failed. */
  get summary(): string {
    const { wo, config } = this.execution;
    const isMissing = FAILURE_LEVELS.some(
      (row) =>
        (config.display[row.level] && isCodeMissing(row, wo, config)) ||
        (config.comment[row.level] && isCommentMissing(row, wo, config)),
    );
    return isMissing ? this.dialogCtrl.text('REQUIRED') : (wo.fm_name ?? '');
  }

  /** Each level is offered what fits the one above it. */
  async openModal({ level, picker, narrowedBy }: FailureLevel): Promise<void> {
    const { wo, mayWork } = this.execution;
    if (!mayWork) return;
    const pick = await this.navigation.openModal(picker, { [narrowedBy]: wo[narrowedBy] });
    if (pick) await this.edits.updateFA(level, pick);
  }

  openErrorMessage(): void {
    const id = this.execution.wo.wo_error_message_id;
    if (id) void this.navigation.push('EngErrorMessageViewPage', { id });
  }

  async openModalErrorMessage(): Promise<void> {
    const pick = await this.navigation.openModal('ModalSearchErrorMessagePage');
    if (!pick?.name) return;
    await this.linking.run(async () => {
      const id = pick.id === -1 ? await this.createErrorMessage(pick.name) : pick.id;
      await this.edits.patch('wo_error_message_id', id, { error_message: pick.name });
    });
  }

  private async createErrorMessage(error_message: string): Promise<number | undefined> {
    const message = { error_message };
    const post = async () => {
      const { data } = await this.server.post<Data<Written>>(`${ERROR_MESSAGES}/`, message);
      return { error_message_id: data.id };
    };
    return (await this.newMessage.send(message, post)).error_message_id;
  }
}
