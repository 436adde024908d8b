import { inject, Injectable } from '@angular/core';
import { DialogProvider } from '../../../providers/dialog-provider';
import type { FieldEntry } from '../../../providers/offline/entries';
import { TaskProvider } from '../../../providers/offline/task-provider';
import type { FailureCodePick } from '../failure/failure-levels';
import type { WorkOrder } from '../work-order';
import { WorkOrderExecution } from './execution';

/** Saves single fields of the work order as soon as they are filled in; without network they wait. */
@Injectable()
export class FieldEdits {
  private readonly execution = inject(WorkOrderExecution);
  private readonly taskCtrl = inject(TaskProvider);
  private readonly dialogCtrl = inject(DialogProvider);

  /** `shows` are the texts that change with the field. */
  patch(field: string, value: unknown, shows?: Partial<WorkOrder>): Promise<void> {
    return this.save({ type: 'patch', wo_id: this.execution.wo_id, data: { field, value }, shows });
  }

  updateFA(level: 'fm' | 'fmec' | 'fc' | 'ma', { id, code, name }: FailureCodePick): Promise<void> {
    const shows = { [`${level}_code`]: code, [`${level}_name`]: name };
    return this.save({ type: 'fa', wo_id: this.execution.wo_id, data: { [`${level}_id`]: id }, shows });
  }

  /** The screen keeps what was entered, also when the server refuses it: the user may want to correct it. */
  private async save(edit: FieldEntry): Promise<void> {
    try {
      const reply = await this.taskCtrl.saveEdit(edit);
      if (reply && reply.data.rowCount !== 0) void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
    } catch (failure) {
      if (edit.type === 'patch') this.execution.wo[edit.data.field] = edit.data.value;
      Object.assign(this.execution.wo, edit.shows);
      this.dialogCtrl.handle_error(failure);
    }
  }
}
