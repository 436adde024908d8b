import { Component, inject } from '@angular/core';
import dayjs from 'dayjs';
import { DateField } from '../../../components/date-field/date-field';
import { PickerRow } from '../../../components/picker-row/picker-row';
import { sameValue } from '../../../providers/same-value';
import { sameContent } from '../../../providers/same-content';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import type { CodeName } from '../../../providers/records/code-name';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Draft } from '../../../providers/draft';
import { API, codeInPath, EamServer, Items } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { Direction, pageParams } from '../../../providers/navigation/open-page';
import { toLocalIso } from '../../../providers/server/server-time';
import { replacementsOf, ReplacementSubject, SpReplacement } from '../sp-replacement';
import type { Opening } from '../../../providers/navigation/pages';
import { LOOKUP, SentOnce } from '../../../providers/server/sent-once';
import { CONFIG } from '../../../providers/records/site-config';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalSpReplacementDetailsPage: Opening<SpReplacement | ReplacementSubject>;
  }
}

/** The screen is covered meanwhile. */
const OPTIONS = { timeout: 10_000 };

/** Records that a spare part was replaced on an asset, and what was fitted. */
@Component({
  selector: 'page-modal-sp-replacement-details',
  imports: [SCREEN_PARTS, DateField, PickerRow],
  templateUrl: './modal-sp-replacement-details.page.html',
})
export class ModalSpReplacementDetailsPage {
  private readonly server = inject(EamServer);
  private readonly navigation = inject(Navigation);
  private readonly dialogCtrl = inject(DialogProvider);
  readonly saving = new Action();

  readonly draft = new Draft(editable(pageParams<'ModalSpReplacementDetailsPage'>()));
  private readonly creation = new SentOnce(
    'replacement_sp_id',
    (sent: SpReplacement) => this.list(sent),
    (added, { asset_id, replacement_sp_time }) =>
      added.find((item) => sameContent({ asset_id, replacement_sp_time }, item))?.replacement_sp_id,
  );
  protected readonly currency = inject(BasicDataProvider).config(CONFIG.currency);

  setAsset({ id: asset_id, code: asset_code, name: asset_name }: CodeName): void {
    Object.assign(this.draft.value, { asset_id, asset_code, asset_name });
  }

  setSupplier({ id: replacement_sp_supplier_id, code: supplier_code, name: supplier_name }: CodeName): void {
    Object.assign(this.draft.value, { replacement_sp_supplier_id, supplier_code, supplier_name });
  }

  async saveItem(): Promise<void> {
    await this.saving.run(async () => {
      const { draft } = this;
      const put = (item: SpReplacement, id = item.replacement_sp_id) =>
        this.server.put(`${pathOf(item)}/${id}`, { ...bodyOf(item), replacement_sp_id: id }, OPTIONS);
      if (draft.value.replacement_sp_id) await draft.store(() => this.read(), put);
      else {
        const saved = draft.saving();
        const item = { ...draft.value };
        const post = () => this.server.post(pathOf(item), bodyOf(item), OPTIONS);
        await this.creation.send(item, post, (id) => put(item, id));
        saved();
      }
      await this.navigation.closePage(this);
    }, 'UPLOADING');
  }

  private async read(): Promise<SpReplacement> {
    const before = this.draft.toJSON();
    const now = (await this.list(before)).find((item) => sameValue(item.replacement_sp_id, before.replacement_sp_id));
    return editable({ ...before, ...now });
  }

  private async list(item: SpReplacement): Promise<SpReplacement[]> {
    // As the screen below has found it.
    const wo_id = item.replacement_sp_wo_id;
    const path = replacementsOf({ wo_id, ...(item as Partial<ReplacementSubject>) });
    return (await this.server.get<Items<SpReplacement>>(path, LOOKUP)).data.items;
  }

  canLeave(direction: Direction): boolean | Promise<boolean> {
    return this.dialogCtrl.mayLeave(direction, this.draft.changed);
  }
}

function editable(record: Partial<SpReplacement & ReplacementSubject>): SpReplacement {
  if (record.replacement_sp_id) {
    return { ...record, replacement_sp_time: toLocalIso(record.replacement_sp_time) } as SpReplacement;
  }
  return {
    ...record,
    replacement_sp_wo_id: record.wo_id,
    replacement_sp_time: toLocalIso(new Date()),
  } as SpReplacement;
}

function pathOf({ asset_code }: SpReplacement): string {
  return `${API}/assets/register/${codeInPath(asset_code)}/sp_replacement`;
}

/** The wall clock travels with the offset of its own day. */
function bodyOf({ replacement_sp_id, replacement_sp_time: time, ...rest }: SpReplacement): Partial<SpReplacement> {
  return { ...rest, ...(time && { replacement_sp_time: dayjs(time).format() }) };
}
