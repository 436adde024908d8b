import { Component, inject, viewChild } from '@angular/core';
import { IonInput } from '@ionic/angular/ion-input';
import { sameContent } from '../../../providers/same-content';
import { sameValue } from '../../../providers/same-value';
import { NumberInput } from '../../../components/form/number-input';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Draft } from '../../../providers/draft';
import { Data, EamServer, Written } from '../../../providers/server/eam-server';
import { WORK_ORDERS } from '../../../providers/records/work-order-paths';
import { Navigation } from '../../../providers/navigation/navigation';
import { type Direction, pageParams } from '../../../providers/navigation/open-page';
import type { SparePartLine, WorkOrderBundle } from '../work-order';
import type { Opening } from '../../../providers/navigation/pages';
import { ChangedMeanwhile } from '../../../providers/server/request-failure';
import { LOOKUP, SentOnce } from '../../../providers/server/sent-once';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    WoExecuteSparePartPage: Opening<Partial<Params>, SparePartLine>;
  }
}

/** The line, and the work order that it belongs to. */
interface Params extends SparePartLine {
  wo_id: number;
  asset_id: number;
  asset_code: string;
  asset_name: string;
}

/** Plans a spare part for a work order, and tells in what condition the replaced ones were. */
@Component({
  selector: 'page-wo-execute-spare-part',
  imports: [SCREEN_PARTS, NumberInput],
  templateUrl: './wo-execute-spare-part.page.html',
  styles: `
    ion-input[slot='end'] {
      width: 100px;
      margin-block: 8px;
      text-align: end;
    }

    ion-item ion-button {
      width: 52px;
      height: 48px;
      font-size: 1rem;
    }
  `,
})
export class WoExecuteSparePartPage {
  private readonly server = inject(EamServer);
  private readonly navigation = inject(Navigation);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly quantity = viewChild.required<IonInput>('quantity');
  readonly saving = new Action();

  /** The opener's line stays as it is until this one is saved. */
  private readonly draft = new Draft({ ...pageParams<'WoExecuteSparePartPage'>() } as Params);
  readonly line = this.draft.value;
  private readonly creation = new SentOnce<Partial<SparePartLine>, SparePartLine, SparePartLine['wo_spare_part_id']>(
    'wo_spare_part_id',
    () => this.planned(),
    (added, { sp_id, wo_sp_planned_quantity, wo_sp_remarks }) => {
      const content = { sp_id, wo_sp_planned_quantity, wo_sp_remarks };
      return added.find((line) => sameContent(content, line))?.wo_spare_part_id;
    },
  );
  private asksForPart = !this.line.wo_spare_part_id;

  protected readonly conditions = [
    {
      field: 'wo_sp_cond_safe',
      label: 'COND_SAFE',
      explanation: 'SP_SAFE_EXPLANATION',
      icon: 'neutral',
      color: 'warning',
    },
    {
      field: 'wo_sp_cond_ok',
      label: 'COND_ACCEPTABLE',
      explanation: 'SP_ACCEPTABLE_EXPLANATION',
      icon: 'happy',
      color: 'success',
    },
    {
      field: 'wo_sp_cond_unfit',
      label: 'COND_UNFIT',
      explanation: 'SP_UNFIT_EXPLANATION',
      icon: 'sad',
      color: 'danger',
    },
  ] as const;

  /** A new line begins with its part. */
  ionViewDidEnter(): void {
    if (this.asksForPart) void this.openModalSearchSP();
    this.asksForPart = false;
  }

  canLeave(direction: Direction): boolean | Promise<boolean> {
    return this.dialogCtrl.mayLeave(direction, this.draft.changed);
  }

  async openModalSearchSP(): Promise<void> {
    const { asset_code } = this.line;
    const pick = await this.navigation.openModal('ModalSearchSparePartPage', { asset_code });
    if (!pick) return;
    Object.assign(this.line, {
      sp_id: pick.id,
      sp_code: pick.code,
      sp_name: pick.name,
      sp_specification: pick.specification,
      sp_storage_bin: pick.storage_bin,
      sp_current_quantity: pick.current_quantity,
      sp_unit: pick.unit,
      // The old part's price is not the new one's, which comes with the next load.
      sp_unit_price: undefined,
    });
    this.line.wo_sp_planned_quantity ??= 1;
    setTimeout(() => void this.quantity().setFocus(), 150);
  }

  openSparePart(): void {
    const { sp_code: code } = this.line;
    if (code) void this.navigation.push('StockSparePartsPage', { code });
    else void this.openModalSearchSP();
  }

  openReplacement(): void {
    const { wo_id, sp_code, sp_id, asset_id, asset_code, asset_name } = this.line;
    const params = { wo_id, sp_code, sp_id, asset_id, asset_code, asset_name };
    void this.navigation.push('WoExecuteSparePartReplacementPage', params);
  }

  async saveSP(): Promise<void> {
    await this.saving.run(async () => {
      const { line, draft } = this;
      const path = `${WORK_ORDERS}/${line.wo_id}/spare_parts/`;
      const save = async (sent: Partial<SparePartLine>, wo_spare_part_id = line.wo_spare_part_id) => {
        const { data } = await this.server.post<Data<Written>>(path, { ...bodyOf(sent), wo_spare_part_id });
        return Number(data.rowCount) > 0 ? data.id : wo_spare_part_id;
      };
      if (line.wo_spare_part_id) {
        await draft.store(() => this.read(), save, ['sp_id', 'wo_sp_planned_quantity']);
      } else {
        const sent = bodyOf(line);
        const saved = draft.saving();
        const create = (id?: SparePartLine['wo_spare_part_id']) => save(sent, id);
        const wo_spare_part_id = await this.creation.send(sent, () => create(), create);
        if (wo_spare_part_id) saved({ wo_spare_part_id });
      }
      // What was typed meanwhile has yet to be saved.
      if (line.wo_spare_part_id && draft.changed) return;
      if (line.wo_spare_part_id)
        await this.navigation.closePage<'WoExecuteSparePartPage'>(this, { ...line, issued_qty: line.issued_qty ?? 0 });
      else await this.dialogCtrl.stdAlert('ALERT', 'DATA_NOT_UPDATED', 'CLOSE');
    });
  }

  private async read(): Promise<Params> {
    const now = (await this.planned()).find((line) => sameValue(line.wo_spare_part_id, this.line.wo_spare_part_id));
    // Sent without its line it would be a new one.
    if (!now) throw new ChangedMeanwhile();
    return { ...this.draft.toJSON(), ...now };
  }

  private async planned(): Promise<SparePartLine[]> {
    return (await this.server.get<WorkOrderBundle>(`${WORK_ORDERS}/${this.line.wo_id}`, LOOKUP)).spare_parts;
  }
}

function bodyOf(line: Partial<SparePartLine>): Partial<SparePartLine> {
  return {
    sp_id: line.sp_id,
    wo_sp_planned_quantity: line.wo_sp_planned_quantity,
    wo_sp_remarks: line.wo_sp_remarks,
    wo_sp_cond_safe: line.wo_sp_cond_safe,
    wo_sp_cond_ok: line.wo_sp_cond_ok,
    wo_sp_cond_unfit: line.wo_sp_cond_unfit,
  };
}
