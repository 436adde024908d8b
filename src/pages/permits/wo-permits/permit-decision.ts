import { Component, inject, input } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Data, EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { CONFIG } from '../../../providers/records/site-config';
import { ACCEPTED, DECLINED, isMissing, PERMITS, RETURNED, WorkPermitBundle } from '../permit';
import { OpenedPermit, PermitLevel } from './opened-permit';

interface Decided {
  updated: string;
  user: string;
  next_sequence: number;
  status: number;
}

/** Where a validator signs a level, returns the permit to its creator, or declines it. */
@Component({
  selector: 'permit-decision',
  imports: [SCREEN_PARTS],
  templateUrl: './permit-decision.html',
  styles: ':host { display: contents; }',
})
export class PermitDecision {
  protected readonly permit = inject(OpenedPermit);
  private readonly server = inject(EamServer);
  private readonly navigation = inject(Navigation);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly auth = inject(AuthProvider);
  private readonly basicCtrl = inject(BasicDataProvider);

  readonly level = input.required<PermitLevel>();
  readonly signing = new Action();

  protected readonly RETURNED = RETURNED;
  protected readonly DECLINED = DECLINED;

  /** Signs by hand where the site wants it. */
  async signPicture(): Promise<void> {
    if (!(await this.checkLines())) return;
    if (!this.basicCtrl.config(CONFIG.permit_signature)) return this.sign(ACCEPTED);
    const width = window.innerWidth - 40;
    const signed = await this.navigation.openModal('ModalSignaturePage', { width });
    if (signed) await this.sign(ACCEPTED, signed.base64);
  }

  async sign(result: number, data_URI = ''): Promise<void> {
    if (!(await this.checkLines())) return;
    const { permit } = this;
    const { remarks } = permit;
    if (result !== ACCEPTED && !remarks.trim()) return this.askForReason();
    await this.signing.run(async () => {
      if (!(await this.dialogCtrl.stdConfirm('CONFIRM', 'ARE_YOU_SURE', 'OK', 'CANCEL'))) return;
      const level = this.level();
      const decision = { sequence: level.number, result, remarks, data_URI };
      const data = await this.dialogCtrl.whileLoading(this.send(level, decision));
      level.signatures.push({
        signature_sequence: level.number,
        signature_done_by: data.user,
        signature_time: data.updated,
        signature_remarks: remarks,
        signature_result: result,
      });
      permit.remarks = '';
      Object.assign(permit.item!, { permit_status: data.status, permit_wp_next_sequence: data.next_sequence });
      permit.showNext();
    });
  }

  /** What the server refuses may be a decision that it has taken already, and whose answer was lost. */
  private async send(level: PermitLevel, decision: { result: number }): Promise<Decided> {
    const path = `${PERMITS}/${this.permit.permit_id}`;
    try {
      return (await this.server.post<Data<Decided>>(`${path}/signatures`, decision)).data;
    } catch (failure) {
      const now = await this.server.get<Data<WorkPermitBundle>>(path, { timeout: 5_000 }).catch(() => undefined);
      const { item, signatures = [] } = now?.data ?? {};
      const given = signatures.filter(({ signature_sequence }) => Number(signature_sequence) === level.number);
      const last = given.at(-1);
      const isOwn = !!last?.signature_done_by.includes(this.auth.preferences.user.name);
      const isTaken = given.length > level.signatures.length && Number(last?.signature_result) === decision.result;
      if (!item || !last || !isOwn || !isTaken) throw failure;
      return {
        updated: last.signature_time,
        user: last.signature_done_by,
        next_sequence: item.permit_wp_next_sequence,
        status: item.permit_status,
      };
    }
  }

  private async checkLines(): Promise<boolean> {
    const missing = this.level().lines.filter(isMissing);
    if (missing.length) {
      await this.dialogCtrl.stdAlert('REQUIRED', missing.map(({ line_name }) => line_name).join('\n'), 'CLOSE');
    }
    return !missing.length;
  }

  private async askForReason(): Promise<void> {
    await this.dialogCtrl.stdAlert('ALERT', 'SORRY_NO_REASON', 'CLOSE');
  }
}
