import { Component, inject } from '@angular/core';
import { RecordFiles } from '../../../components/attachments/record-files';
import { FreefieldRows, hasRequiredFields } from '../../../components/freefields/freefield-rows';
import { newRecord } from '../../../components/form/new-record';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { PickerRow } from '../../../components/picker-row/picker-row';
import { PictureUpload } from '../../../components/picture-upload/picture-upload';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import type { CodeName } from '../../../providers/records/code-name';
import { DataServiceProvider } from '../../../providers/server/data-service-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Draft } from '../../../providers/draft';
import { Data, EamServer, Written } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { Direction, pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { CONFIG, hiddenCompanies } from '../../../providers/records/site-config';
import {
  Asset,
  AssetBundle,
  AssetForm,
  AssetHandBack,
  assetPath,
  assetSave,
  blankAsset,
  clearAssetLists,
  REGISTER,
} from '../asset';
import { AssetCharacteristics } from './asset-characteristics';
import { AssetPosition } from './asset-position';
import type { FailureCodePick } from '../../work-orders/failure/failure-levels';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    AssetRegisterCreatePage: Opening<AssetBundle | Record<string, never>>;
  }
}

/** A link to a reference record: the member for its id, and the one for what the user reads. */
interface Link {
  label: string;
  id: 'location_id' | 'asset_status' | 'asset_class_id' | 'criticality_id' | 'function_id' | 'asset_cost_center_id';
  text: 'location' | 'status' | 'class' | 'criticality' | 'function' | 'cost_center';
  picker: 'ModalSearchLocationPage' | `ModalAsset${'Status' | 'Class' | 'Criticality' | 'Function' | 'CostCenter'}Page`;
  required?: boolean;
}

const LINKS: Link[] = [
  { label: 'LOCATION', id: 'location_id', text: 'location', picker: 'ModalSearchLocationPage', required: true },
  { label: 'STATUS', id: 'asset_status', text: 'status', picker: 'ModalAssetStatusPage', required: true },
  { label: 'CLASS', id: 'asset_class_id', text: 'class', picker: 'ModalAssetClassPage' },
  { label: 'CRITICALITY', id: 'criticality_id', text: 'criticality', picker: 'ModalAssetCriticalityPage' },
  { label: 'FUNCTION', id: 'function_id', text: 'function', picker: 'ModalAssetFunctionPage' },
  { label: 'COST_CENTER', id: 'asset_cost_center_id', text: 'cost_center', picker: 'ModalAssetCostCenterPage' },
];

/** What a new asset is sent with, beside its free fields. */
const SENT = [
  'asset_code',
  'asset_name',
  'asset_nature',
  'location_id',
  'asset_status',
  'asset_class_id',
  'asset_type_id',
  'criticality_id',
  'function_id',
  'asset_cost_center_id',
  'supplier_id',
  'manufacturer_id',
  'asset_model',
  'asset_serial_number',
  'asset_alternative_code',
];

/** Enters an asset into the register, or changes one. */
@Component({
  selector: 'page-asset-register-create',
  imports: [SCREEN_PARTS, AssetCharacteristics, AssetPosition, FreefieldRows, PickerRow, PictureUpload, RecordFiles],
  templateUrl: './asset-register-create.page.html',
})
export class AssetRegisterCreatePage {
  private readonly server = inject(EamServer);
  private readonly basicCtrl = inject(BasicDataProvider);
  private readonly dataService = inject(DataServiceProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly params = pageParams<'AssetRegisterCreatePage'>();

  readonly isStored = this.params.item !== undefined;
  private readonly draft = new Draft<AssetForm>(this.params.item ? { ...this.params.item } : blankAsset());
  /** The stored asset with its files and characteristics, at first as its own screen has shown it. */
  readonly record = new LoadedRecord(
    async () => (await this.server.get<Data<AssetBundle>>(assetPath(this.asset.asset_code))).data,
    () => assetSave(this.asset),
    ({ item }) => this.draft.follow(item),
  );
  readonly saving = new Action();
  private readonly newAsset = newRecord<AssetForm & Pick<Asset, 'asset_id'>>({
    list: REGISTER,
    query: { with_base64: false, asset_nature: '' },
    record: ({ code }) => assetPath(code),
    name: 'asset_name',
    given: Object.keys(blankAsset()) as (keyof AssetForm & string)[],
  });
  private created?: AssetHandBack;

  protected readonly links = LINKS;
  protected readonly companies = [
    { name: 'supplier', label: 'SUPPLIER' },
    { name: 'manufacturer', label: 'MANUFACTURER' },
  ] as const;
  protected readonly texts = [
    { member: 'asset_model', label: 'MODEL' },
    { member: 'asset_serial_number', label: 'SERIAL_NUMBER' },
    { member: 'asset_alternative_code', label: 'ALTERNATIVE_CODE' },
  ] as const;
  readonly freefields = this.basicCtrl.getFreefields('asset_register');
  protected readonly hidden = hiddenCompanies(this.basicCtrl.config(CONFIG.hidden_companies));
  protected readonly forgetLists = () => void clearAssetLists(this.dataService);

  constructor() {
    if (!this.isStored) return;
    this.record.value = this.params as AssetBundle;
    void this.record.load();
  }

  get asset(): AssetForm {
    return this.draft.value;
  }

  get isValid(): boolean {
    const { asset_code, asset_name, location_id, asset_status } = this.asset;
    const isFilled = [asset_code, asset_name, location_id, asset_status].every((value) => (value ?? '') !== '');
    return isFilled && hasRequiredFields(this.freefields, this.asset);
  }

  protected picturePath({ asset_code }: Asset): string {
    return `${assetPath(asset_code)}/picture`;
  }

  /** A cleared class comes with an empty id and no text. */
  setLink({ id, text }: Link, pick: CodeName | FailureCodePick): void {
    this.asset[id] = pick.id;
    this.asset[text] = [pick.code, pick.name].filter(Boolean).join(' ');
  }

  setCompany(company: 'supplier' | 'manufacturer', { id, code, name }: CodeName): void {
    Object.assign(this.asset, { [`${company}_id`]: id, [`${company}_code`]: code, [`${company}_name`]: name });
  }

  async openModalType(): Promise<void> {
    const params = { class_id: this.asset.asset_class_id };
    const pick = await this.navigation.openModal('ModalAssetTypePage', params);
    if (pick) Object.assign(this.asset, { asset_type_id: pick.id, type: pick.type ?? '' });
  }

  async saveAsset(): Promise<void> {
    if (!this.isValid) return;
    await this.saving.run(async () => {
      if (this.isStored) await this.update();
      else await this.create();
      await clearAssetLists(this.dataService);
      // What was typed meanwhile has yet to be saved.
      if (!this.draft.changed) await this.navigation.closePage(this);
    });
  }

  canLeave(direction: Direction): boolean | Promise<boolean> {
    return this.dialogCtrl.mayLeave(direction, this.draft.changed);
  }

  handBack(): AssetHandBack | undefined {
    return this.created;
  }

  private async create(): Promise<void> {
    const { asset } = this;
    const saved = this.draft.saving();
    const members = [...SENT, ...this.freefields.map(({ name }) => name)];
    const sent = pick(asset, members);
    const post = async () => ({ asset_id: (await this.server.post<Data<Written>>(`${REGISTER}/`, sent)).data.id });
    const { asset_id } = await this.newAsset.send(sent, post, (stored) =>
      this.server.put(assetPath(stored.asset_code!), { ...stored, ...asset, asset_id: stored.asset_id }),
    );
    saved();
    this.created = { kind: 'asset', id: asset_id ?? '', name: asset.asset_name, isNew: true };
    void this.dialogCtrl.stdAlert('SUCCESS', 'ASSET_SUCCESSFULLY_CREATED', 'OK');
  }

  private async update(): Promise<void> {
    const read = async () => (await this.record.look()).item;
    const saving = this.draft.store(read, (item) => this.server.put(assetPath(item.asset_code), item));
    await this.record.announce(saving);
    void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
  }
}

function pick<Value extends object>(record: Value, members: string[]): Partial<Value> {
  const entries = Object.entries(record);
  return Object.fromEntries(members.flatMap((member) => entries.filter(([name]) => name === member))) as Partial<Value>;
}
