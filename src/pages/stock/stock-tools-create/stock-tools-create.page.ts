import { Component, inject } from '@angular/core';
import { FreefieldRows, hasRequiredFields } from '../../../components/freefields/freefield-rows';
import { newRecord } from '../../../components/form/new-record';
import { PickerRow } from '../../../components/picker-row/picker-row';
import { PictureUpload } from '../../../components/picture-upload/picture-upload';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import type { CodeName } from '../../../providers/records/code-name';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Draft } from '../../../providers/draft';
import { codeInPath, EamServer, MOBILE } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { Direction, pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { RunningSaves } from '../../../providers/running-saves';
import { assetSave } from '../../assets/asset';
import { loadTool, Tool, toolPath, TOOLS } from '../tool';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    StockToolsCreatePage: Opening<{ asset?: Tool }>;
  }
}

type ToolForm = Omit<Tool, 'asset_id' | 'asset_code' | 'asset_description' | 'base64'>;
type Company = 'supplier' | 'manufacturer';

const NEW_TOOL: ToolForm = {
  asset_name: '',
  asset_status: null,
  status: '',
  location_id: null,
  location: '',
  asset_ff_1: '',
  supplier_id: '',
  supplier_code: '',
  supplier_name: '',
  manufacturer_id: '',
  manufacturer_code: '',
  manufacturer_name: '',
  asset_model: '',
  asset_serial_number: '',
};

/** What the server takes, beside the free fields; the other members are what the user reads of the ids. */
const SENT: string[] = [
  'asset_name',
  'asset_status',
  'location_id',
  'asset_ff_1',
  'supplier_id',
  'manufacturer_id',
  'asset_model',
  'asset_serial_number',
] satisfies (keyof ToolForm)[];

/** Adds a tool, or changes one; a stored one also gets its picture here. */
@Component({
  selector: 'page-stock-tools-create',
  imports: [SCREEN_PARTS, FreefieldRows, PickerRow, PictureUpload],
  templateUrl: './stock-tools-create.page.html',
})
export class StockToolsCreatePage {
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly saves = inject(RunningSaves);
  readonly freefields = inject(BasicDataProvider).getFreefields('sp_tool');

  readonly stored = pageParams<'StockToolsCreatePage'>().asset;
  readonly asset = new Draft<ToolForm>({ ...NEW_TOOL, ...this.stored });
  readonly saving = new Action();
  private readonly newTool = newRecord<Tool>({
    list: TOOLS,
    query: { list_type: 'all', with_base64: false },
    record: ({ code }) => toolPath(code),
    name: 'asset_name',
    given: ['supplier_id', 'manufacturer_id'],
  });

  protected readonly companies = [
    { name: 'supplier', label: 'SUPPLIER' },
    { name: 'manufacturer', label: 'MANUFACTURER' },
  ] as const;
  /** Where the picture of a record of the asset register goes. */
  protected readonly picturePath = `${MOBILE}/assets/register/${codeInPath(this.stored?.asset_code ?? '')}/picture`;

  get isValid(): boolean {
    const { asset_name, asset_status, location_id } = this.asset.value;
    // 0 is an id, too.
    const isFilled = [asset_name, asset_status, location_id].every((value) => (value ?? '') !== '');
    return isFilled && hasRequiredFields(this.freefields, this.asset.value);
  }

  setStatus({ id, code, name }: CodeName): void {
    Object.assign(this.asset.value, { asset_status: id, status: `${code} ${name}` });
  }

  setStock({ id, code, name }: CodeName): void {
    Object.assign(this.asset.value, { location_id: id, location: `${code} ${name}` });
  }

  setCompany(company: Company, { id, code, name }: CodeName): void {
    Object.assign(this.asset.value, { [`${company}_id`]: id, [`${company}_code`]: code, [`${company}_name`]: name });
  }

  async saveAsset(): Promise<void> {
    if (!this.isValid) return;
    await this.saving.run(async () => {
      if (this.stored) {
        const { asset_id, asset_code } = this.stored;
        const read = async () => (await loadTool(this.server, asset_code)).item;
        const put = (tool: ToolForm) => this.server.put(toolPath(asset_code), this.bodyOf(tool));
        await this.saves.run(assetSave({ asset_id }), this.asset.store(read, put));
        void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
      } else {
        const saved = this.asset.saving();
        const sent = this.bodyOf(this.asset.value);
        const post = () => this.server.post(`${TOOLS}/`, sent);
        await this.newTool.send(sent, post, ({ asset_code }) => this.server.put(toolPath(asset_code!), sent));
        void this.dialogCtrl.stdAlert('SUCCESS', 'ASSET_SUCCESSFULLY_CREATED', 'OK');
        saved();
      }
      // What was typed meanwhile has yet to be saved.
      if (!this.asset.changed) await this.navigation.closePage(this);
    });
  }

  canLeave(direction: Direction): boolean | Promise<boolean> {
    return this.dialogCtrl.mayLeave(direction, this.asset.changed);
  }

  private bodyOf(tool: ToolForm): Partial<ToolForm> {
    const members = [...SENT, ...this.freefields.map(({ name }) => name)];
    return Object.fromEntries(Object.entries(tool).filter(([name]) => members.includes(name)));
  }
}
