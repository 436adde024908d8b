import { Component, inject, input } from '@angular/core';
import { CaptureBar } from '../../../components/attachments/capture-bar';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { SwipeRow } from '../../../components/swipe-row/swipe-row';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { CONFIG } from '../../../providers/records/site-config';
import { RecordSection } from '../../../components/record-section/record-section';
import { PERMIT_EDITS, PermitValidator } from '../permit';
import { OpenedPermit, PermitLevel } from './opened-permit';
import { PermitLines } from './permit-lines';

/** How the decisions show, by their number. */
const DECISIONS: Partial<Record<number, { text: string; icon: string; color: string }>> = {
  2: { text: 'PERMIT.STATUS.RETURNED', icon: 'alert-circle', color: 'warning' },
  6: { text: 'ACCEPTED', icon: 'checkmark-circle', color: 'success' },
  9: { text: 'DECLINED', icon: 'warning', color: 'danger' },
};

/** One level of a permit: what it clears, who signs it, what they check, and what they have decided. */
@Component({
  selector: 'permit-level',
  imports: [SCREEN_PARTS, SwipeRow, CaptureBar, PermitLines, RecordSection],
  templateUrl: './permit-level.html',
  styleUrl: './permit-level.css',
})
export class PermitLevelSection {
  protected readonly permit = inject(OpenedPermit);
  private readonly server = inject(EamServer);
  private readonly navigation = inject(Navigation);
  private readonly dialogCtrl = inject(DialogProvider);

  readonly level = input.required<PermitLevel>();
  protected readonly DECISIONS = DECISIONS;
  protected readonly showsRoles = ['', '1'].includes(inject(BasicDataProvider).config(CONFIG.permit_roles));

  protected get title(): string {
    return `${this.dialogCtrl.text('AUTHORIZATION')} #${this.level().number}`;
  }

  /** How it was decided last. */
  protected get summary(): string {
    const last = this.level().signatures.at(-1);
    return this.dialogCtrl.text(DECISIONS[Number(last?.signature_result)]?.text ?? '');
  }

  async openModalEmp(): Promise<void> {
    const { permit_id, record } = this.permit;
    const { number: sequence } = this.level();
    const isDone = await record.change({
      ask: () => this.navigation.openModal('WoPermitsValidatorsPage', { sequence, permit_id }),
      send: ({ id, seq }) => this.server.post(this.path, { validator_sequence: seq, validator_employee_id: id }),
      about: ({ levels }) => levels.find(({ number }) => number === sequence)?.validators,
    });
    if (isDone) void this.dialogCtrl.presentToast('SUCCESSFULLY_SAVED');
  }

  async deleteValidator({ id }: PermitValidator): Promise<void> {
    const { permit } = this;
    const validator = (levels: PermitLevel[]) =>
      levels.flatMap(({ validators }) => validators).find((one) => one.id === id);
    const isDone = await permit.record.change({
      send: () => this.server.delete(`${this.path}/${id}`),
      about: ({ levels }) => validator(levels),
      deletes: true,
    });
    // The server may keep one without a word.
    if (isDone && !validator(permit.levels)) void this.dialogCtrl.presentToast('SUCCESSFULLY_SAVED');
  }

  private get path(): string {
    return `${PERMIT_EDITS}/${this.permit.permit_id}/validators`;
  }
}
