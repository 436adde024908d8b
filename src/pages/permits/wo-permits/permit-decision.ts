import { Component, inject } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { CONFIG } from '../../../providers/records/site-config';
import { RunningSaves } from '../../../providers/running-saves';
import { ACCEPTED, DECLINED, isMissing, PermitLine, PERMITS, RETURNED } from '../permit';
import { contentOf, OpenedPermit } from './opened-permit';

/** What each decision is called, in its question too. */
const DECISIONS = { [ACCEPTED]: 'SIGN', [RETURNED]: 'PERMIT_P.RETURN', [DECLINED]: 'DECLINE' };

interface Decision {
  sequence: number;
  result: number;
  remarks: string;
  /** The signature, where the site wants one by hand. */
  data_URI: string;
}

/** Where a validator signs the level that is due, returns the permit to its creator, or declines it. */
@Component({
  selector: 'permit-decision',
  imports: [SCREEN_PARTS],
  templateUrl: './permit-decision.html',
  styles: ':host { display: contents; }',
})
export class PermitDecision {
  protected readonly permit = inject(OpenedPermit);
  private readonly server = inject(EamServer);
  private readonly saves = inject(RunningSaves);
  private readonly navigation = inject(Navigation);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly basicCtrl = inject(BasicDataProvider);

  protected readonly ACCEPTED = ACCEPTED;
  protected readonly RETURNED = RETURNED;
  protected readonly DECLINED = DECLINED;

  async decide(result: number): Promise<void> {
    const { permit } = this;
    await permit.deciding.run(async () => {
      const send = this.saves.unlessFailed(`permit ${permit.permit_id}`, (decision: Decision) =>
        this.server.post(`${PERMITS}/${permit.permit_id}/signatures`, decision),
      );
      // The last answers may still be on their way: he signs for what the server has.
      const awaited = permit.levels
        .flatMap(({ lines }) => lines)
        .filter((line) => permit.sending.has(line.line_permit_id));
      if (!(await permit.record.latest())) return;
      const failed = awaited.filter((line) => permit.unsent.has(line.line_permit_id));
      if (failed.length) return this.refuse('CHAT_P.NOT_SENT', namesOf(failed));
      const isDone = await permit.record.change({ ask: () => this.ask(result), send, about: contentOf });
      if (isDone) permit.remarks = '';
    });
  }

  private async ask(result: number): Promise<Decision | undefined> {
    const { due: level, remarks } = this.permit;
    if (!level) return undefined;
    const missing = level.lines.filter(isMissing);
    if (missing.length) return this.refuse('REQUIRED', namesOf(missing));
    if (result !== ACCEPTED && !remarks.trim()) return this.refuse('ALERT', 'SORRY_NO_REASON');
    let data_URI = '';
    if (result === ACCEPTED && this.basicCtrl.config(CONFIG.permit_signature)) {
      const signed = await this.navigation.openModal('ModalSignaturePage', { width: window.innerWidth - 40 });
      if (!signed) return undefined;
      data_URI = signed.base64;
    }
    const isSure = await this.dialogCtrl.stdConfirm(DECISIONS[result], 'ARE_YOU_SURE', 'OK', 'CANCEL');
    return isSure ? { sequence: level.number, result, remarks, data_URI } : undefined;
  }

  private async refuse(title: string, reason: string): Promise<undefined> {
    await this.dialogCtrl.stdAlert(title, reason, 'CLOSE');
  }
}

function namesOf(lines: PermitLine[]): string {
  return lines.map(({ line_name }) => line_name).join('\n');
}
