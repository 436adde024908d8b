import { Component, inject, input } from '@angular/core';
import { CaptureBar } from '../../../components/attachments/capture-bar';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { SwipeRow } from '../../../components/swipe-row/swipe-row';
import { Action } from '../../../providers/action';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Data, EamServer, Written } from '../../../providers/server/eam-server';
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
  readonly saving = new Action();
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
    const { permit_id } = this.permit;
    const params = { sequence: this.level().number, permit_id };
    const pick = await this.navigation.openModal('WoPermitsValidatorsPage', params);
    if (!pick) return;
    await this.saving.run(async () => {
      const { data } = await this.server.post<Data<{ id: number; sequence: number }>>(this.path, {
        validator_sequence: pick.seq,
        validator_employee_id: pick.id,
      });
      const { id, sequence } = data;
      const level = this.permit.levels.find(({ number }) => number === Number(sequence));
      level?.validators.push({ id, code: pick.code, name: pick.name });
      void this.dialogCtrl.presentToast('SUCCESSFULLY_SAVED');
    });
  }

  async deleteValidator({ id }: PermitValidator): Promise<void> {
    await this.saving.run(async () => {
      const { data } = await this.server.delete<Data<Written>>(`${this.path}/${id}`);
      if (Number(data.rowCount) === 0) return;
      const level = this.level();
      level.validators = level.validators.filter((validator) => validator.id !== id);
      void this.dialogCtrl.presentToast('SUCCESSFULLY_SAVED');
    });
  }

  private get path(): string {
    return `${PERMIT_EDITS}/${this.permit.permit_id}/validators`;
  }
}
