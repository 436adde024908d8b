import { Component, inject } from '@angular/core';
import { CaptureBar } from '../../../components/attachments/capture-bar';
import { FreefieldRow } from '../../../components/freefields/freefield-row';
import { RecordHead } from '../../../components/record-head';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import type { Attachment } from '../../../providers/records/attachment';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Draft } from '../../../providers/draft';
import { EamServer } from '../../../providers/server/eam-server';
import { TaskProvider } from '../../../providers/offline/task-provider';
import { WORK_ORDERS } from '../../../providers/records/work-order-paths';
import { Navigation } from '../../../providers/navigation/navigation';
import { Direction, OpenPage, pageParams } from '../../../providers/navigation/open-page';
import { SIGNING_SITE, Verdict } from '../confirmation/confirmation';
import { Stoppage, StoppageRows, STOPPAGES } from '../stoppage-rows';
import { GivenVerdict } from '../confirmation/given-verdict';
import { VerdictFields } from '../confirmation/verdict-fields';
import type { WorkOrder } from '../work-order';
import type { Opening } from '../../../providers/navigation/pages';
import { CONFIG } from '../../../providers/records/site-config';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalWoConfirmPage: Opening<Params, true>;
  }
}

type Standing = Pick<WorkOrder, 'wo_confirmation' | 'wo_confirmor' | 'wo_confirmation_time'> & {
  wo_status: number | null;
};

/** A work order, or the request that led to it. */
interface Params {
  wo_id: number;
  wo_name?: string;
  mr_id?: number;
  mr_name?: string;
  asset_code: string;
  asset_name: string;
  type_type?: string;
  wo_confirmation?: number | string;
  wo_downtime?: string;
  wo_prod_losses?: string;
  /** How the work stands on the opener's screen: a colleague may have confirmed it meanwhile. */
  standing: () => Standing | undefined;
  /** Sends it by the `change` of the record on which the opener shows the work. */
  confirm: (send: () => Promise<unknown>, verdict: Verdict) => Promise<boolean>;
  [freefield: string]: unknown;
}

/** What the site asks for, where that isn't both. */
const SHOWN_BY: Partial<Record<string, readonly Stoppage[]>> = { 0: [], 2: ['wo_downtime'], 3: ['wo_prod_losses'] };

/** Takes the verdict on finished work. The opener decides who may give it; all of it needs the network. */
@Component({
  selector: 'page-modal-wo-confirm',
  imports: [SCREEN_PARTS, CaptureBar, FreefieldRow, GivenVerdict, RecordHead, StoppageRows, VerdictFields],
  templateUrl: './modal-wo-confirm.page.html',
})
export class ModalWoConfirmPage {
  private readonly server = inject(EamServer);
  private readonly taskCtrl = inject(TaskProvider);
  private readonly navigation = inject(Navigation);
  private readonly page = inject(OpenPage);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly basicCtrl = inject(BasicDataProvider);
  private readonly auth = inject(AuthProvider);

  readonly record = pageParams<'ModalWoConfirmPage'>();
  private readonly path = `${WORK_ORDERS}/${this.record.wo_id}`;

  readonly wording = ['PREV', 'IMP'].includes(this.record.type_type ?? '') ? 'work' : 'repair';
  readonly freefields = this.basicCtrl
    .getFreefields('wo')
    .filter(({ status }) => String(status).split(',').includes('confirm'));

  readonly saving = new Action();
  readonly form = new Draft<Verdict>({
    wo_confirmation: Number(this.record.wo_confirmation) ? String(this.record.wo_confirmation) : '',
  });
  /** These, and the free fields, are saved as soon as they are entered. */
  readonly costs: Pick<Params, Stoppage> = {
    wo_downtime: this.record.wo_downtime,
    wo_prod_losses: this.record.wo_prod_losses,
  };
  readonly wo = Object.fromEntries(this.freefields.map(({ name }) => [name, String(this.record[name] ?? '')]));
  readonly attachments: Attachment[] = [];

  readonly show_fields = this.basicCtrl.config(CONFIG.confirmed_costs) || '0';

  /** Whoever reported the failure knows it by the number of the request. */
  protected get heading(): string {
    const { mr_id, mr_name, wo_id, wo_name } = this.record;
    return mr_id ? `${mr_id} ${mr_name}` : `${wo_id} ${wo_name}`;
  }

  get stoppages(): readonly Stoppage[] {
    return SHOWN_BY[this.show_fields] ?? STOPPAGES;
  }

  canLeave(direction: Direction): boolean | Promise<boolean> {
    return this.dialogCtrl.mayLeave(direction, this.form.changed || this.page.unreadable.size > 0);
  }

  setCost({ field, value }: { field: Stoppage; value: string }): Promise<void> {
    this.costs[field] = value;
    return this.patch(field, value);
  }

  async patch(field: string, value: string): Promise<void> {
    try {
      const reply = await this.taskCtrl.saveEdit({ type: 'patch', wo_id: this.record.wo_id, data: { field, value } });
      if (reply && reply.data?.rowCount !== 0) await this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
    } catch (failure) {
      this.dialogCtrl.handle_error(failure);
    }
  }

  async confirmWO(): Promise<void> {
    await this.saving.run(async () => {
      const check = this.taskCtrl.countOnEntries(this.record.wo_id);
      const signature = this.auth.preferences.user.site_id === SIGNING_SITE ? await this.sign() : {};
      if (!signature) return;
      const verdict = { ...this.form.value };
      const body = { ...verdict, ...(this.show_fields !== '0' && this.costs), ...signature };
      const send = () => {
        check();
        return this.server.put(`${this.path}/confirmation`, body);
      };
      if (!(await this.record.confirm(send, verdict))) return;
      await this.navigation.closePage<'ModalWoConfirmPage'>(this, true);
      void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
    });
  }

  private async sign(): Promise<{ data_URI: string } | undefined> {
    const params = { width: innerWidth - 40 };
    const signed = await this.navigation.openModal('ModalSignaturePage', params);
    return signed && { data_URI: signed.base64 };
  }
}
