import { Component, inject, viewChild } from '@angular/core';
import { RecordFiles } from '../../../components/attachments/record-files';
import { CodeField } from '../../../components/code-field/code-field';
import { newRecord } from '../../../components/form/new-record';
import { TextRow } from '../../../components/form/text-row';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { PickerRow } from '../../../components/picker-row/picker-row';
import { PictureUpload } from '../../../components/picture-upload/picture-upload';
import { RichText } from '../../../components/rich-text/rich-text';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { DeviceInfo } from '../../../platform/device-info';
import { Action } from '../../../providers/action';
import type { Attachment } from '../../../providers/records/attachment';
import type { CodeName } from '../../../providers/records/code-name';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Draft } from '../../../providers/draft';
import { codeInPath, Data, EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { Direction, pageParams } from '../../../providers/navigation/open-page';
import { SPARE_PARTS, SparePart, SpDataProvider } from '../../../providers/records/sp-data-provider';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    StockSparePartsCreatePage: Opening<{ sp?: SparePart; attachments?: Attachment[] }>;
  }
}

/** What the form sends, and the stock's code and name, which it only shows. */
function formOf(sp: Partial<SparePart>) {
  return {
    sp_code: sp.sp_code ?? '',
    sp_name: sp.sp_name ?? '',
    sp_specification: sp.sp_specification ?? '',
    sp_unit: sp.sp_unit ?? '',
    sp_minimum_quantity: sp.sp_minimum_quantity ?? null,
    sp_maximum_quantity: sp.sp_maximum_quantity ?? null,
    sp_storage_bin: sp.sp_storage_bin,
    sp_location_id: sp.sp_location_id ?? null,
    sp_description: sp.sp_description ?? '',
    stock_code: sp.stock_code ?? '',
    stock_name: sp.stock_name ?? '',
  };
}

type SparePartForm = ReturnType<typeof formOf>;

function bodyOf(form: SparePartForm): Partial<SparePart> {
  return { ...form, stock_code: undefined, stock_name: undefined };
}

/** Adds a spare part to the register, or changes one; a stored one also gets its picture and files here. */
@Component({
  selector: 'page-stock-spare-parts-create',
  imports: [SCREEN_PARTS, CodeField, PickerRow, PictureUpload, RecordFiles, RichText],
  templateUrl: './stock-spare-parts-create.page.html',
})
export class StockSparePartsCreatePage {
  private readonly server = inject(EamServer);
  private readonly spCtrl = inject(SpDataProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly isAndroid = inject(DeviceInfo).isAndroid;
  private readonly nameInput = viewChild.required<TextRow<string>>('name');

  /** The view's record and files, which reads them again afterwards; none for a new part. */
  private readonly sp_to_edit = pageParams<'StockSparePartsCreatePage'>();
  readonly files = new LoadedRecord(
    async () => {
      const { attachments = [] } = await this.spCtrl.getSpData(this.sp.value.sp_code);
      return { attachments };
    },
    () => `sp ${this.sp_id}`,
  );
  readonly sp = new Draft(formOf(this.sp_to_edit.sp ?? {}));
  sp_id = this.sp_to_edit.sp?.sp_id ?? null;
  readonly saving = new Action();
  private readonly newPart = newRecord<SparePart>({
    list: SPARE_PARTS,
    record: ({ code }) => `${SPARE_PARTS}/${codeInPath(code)}`,
    name: 'sp_name',
    given: ['sp_code'],
  });

  get isStored(): boolean {
    return this.sp_id !== null;
  }

  get isValid(): boolean {
    const { sp_name, sp_location_id } = this.sp.value;
    return !!sp_name && !!sp_location_id;
  }

  get title(): string {
    return this.isStored ? `${this.dialogCtrl.text('SPARE_PART')} ${this.sp.value.sp_code}` : 'NEW_SPARE_PART';
  }

  get picturePath(): string {
    return `${SPARE_PARTS}/${this.sp_id}/picture`;
  }

  constructor() {
    this.files.value = { attachments: this.sp_to_edit.attachments ?? [] };
  }

  ionViewDidEnter(): void {
    if (this.isAndroid && !this.isStored) void this.nameInput().setFocus();
  }

  setStock({ id, code, name }: CodeName): void {
    Object.assign(this.sp.value, { sp_location_id: id, stock_code: code, stock_name: name });
  }

  async saveSP(): Promise<void> {
    if (!this.isValid) return;
    await this.saving.run(() => (this.isStored ? this.update() : this.create()));
  }

  canLeave(direction: Direction): boolean | Promise<boolean> {
    return this.dialogCtrl.mayLeave(direction, this.sp.changed);
  }

  /** The form stays: the new part may get its picture and files now. */
  private async create(): Promise<void> {
    const saved = this.sp.saving();
    const body = bodyOf(this.sp.value);
    const post = async () => {
      const { data } = await this.server.post<Data<{ id: number; code: string }>>(`${SPARE_PARTS}/`, body);
      return { sp_id: data.id, sp_code: data.code };
    };
    const { sp_id, sp_code } = await this.newPart.send(body, post, (stored) =>
      this.server.put(`${SPARE_PARTS}/${codeInPath(stored.sp_code!)}`, { ...body, sp_code: stored.sp_code }),
    );
    this.sp_id = sp_id ?? null;
    saved({ sp_code });
    void this.dialogCtrl.stdAlert('SUCCESS', 'SPARE_PART_SUCCESSFULLY_CREATED', 'OK');
  }

  private async update(): Promise<void> {
    const { sp_code } = this.sp.value;
    const read = async () => formOf((await this.spCtrl.getSpData(sp_code)).item);
    const put = (sp: SparePartForm) => this.server.put(`${SPARE_PARTS}/${codeInPath(sp_code)}`, bodyOf(sp));
    await this.files.announce(this.sp.store(read, put));
    void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
    if (!this.sp.changed) await this.navigation.closePage(this);
  }
}
