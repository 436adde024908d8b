import { Component, inject } from '@angular/core';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { CodeField } from '../../../components/code-field/code-field';
import { newRecord } from '../../../components/form/new-record';
import { FreefieldRows, hasRequiredFields } from '../../../components/freefields/freefield-rows';
import { LoadedForm } from '../../../components/load-state/loaded-form';
import { RichText } from '../../../components/rich-text/rich-text';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Draft } from '../../../providers/draft';
import { Data, EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { handBackOf, readSupplier, ROLES, Supplier, SUPPLIER_FORMS, SupplierHandBack, SUPPLIERS } from '../supplier';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    /** Without a code it adds a supplier. */
    PurchaseSuppliersCreatePage: Opening<{ code?: string }>;
  }
}

/** Adds a supplier to the register, or changes one. */
@Component({
  selector: 'page-purchase-suppliers-create',
  imports: [SCREEN_PARTS, CodeField, FreefieldRows, IonCheckbox, RichText],
  templateUrl: './purchase-suppliers-create.page.html',
})
export class PurchaseSuppliersCreatePage {
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly code = pageParams<'PurchaseSuppliersCreatePage'>().code;

  readonly freefields = inject(BasicDataProvider).getFreefields('pur_supplier');
  readonly roles = ROLES;
  readonly saving = new Action();
  readonly record: LoadedForm<Supplier> = new LoadedForm(
    async () => (await readSupplier(this.server, this.supplierCode)).item,
    () => `supplier ${this.supplierCode}`,
  );
  private readonly newSupplier = newRecord<Supplier>({
    list: SUPPLIERS,
    record: ({ code }) => `${SUPPLIERS}/${encodeURIComponent(code)}`,
    name: 'supplier_name',
    given: ['supplier_id', 'supplier_code'],
  });

  constructor() {
    if (this.code === undefined) this.record.value = new Draft(noSupplier());
    else void this.record.load();
  }

  private get supplierCode(): string {
    return this.code ?? this.record.value?.value.supplier_code ?? '';
  }

  get isStored(): boolean {
    return this.record.value?.value.supplier_id != null;
  }

  get isComplete(): boolean {
    const supplier = this.record.value?.value;
    return !!supplier?.supplier_name && hasRequiredFields(this.freefields, supplier);
  }

  async saveItem(): Promise<void> {
    const { value: draft } = this.record;
    if (!draft || !this.isComplete) return;
    await this.saving.run(async () => {
      if (this.isStored) return this.update(draft);
      const saved = draft.saving();
      const value = { ...draft.value };
      const { supplier_id, supplier_code } = await this.newSupplier.send(
        value,
        () => this.create(value),
        ({ supplier_id, supplier_code }) =>
          this.put({ ...value, supplier_id: supplier_id!, supplier_code: supplier_code! }),
      );
      // The form stays: the new supplier shows the code that the server gave it.
      saved({ supplier_id, supplier_code });
      void this.dialogCtrl.stdAlert('SUCCESS', 'SUPPLIER_SUCCESSFULLY_CREATED', 'OK');
    });
  }

  handBack(): SupplierHandBack | undefined {
    return handBackOf(this.record.value?.toJSON());
  }

  private async update(draft: Draft<Supplier>): Promise<void> {
    await this.record.save((supplier) => this.put(supplier));
    void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
    if (!draft.changed) await this.navigation.closePage(this);
  }

  private async put(supplier: Supplier): Promise<void> {
    await this.server.put(`${SUPPLIER_FORMS}/${encodeURIComponent(supplier.supplier_code)}`, supplier);
  }

  private async create(supplier: Supplier): Promise<Partial<Supplier>> {
    const { data } = await this.server.post<Data<{ id: number; new_code: string }>>(`${SUPPLIER_FORMS}/`, supplier);
    return { supplier_id: data.id, supplier_code: data.new_code };
  }
}

function noSupplier(): Supplier {
  return {
    ...{ supplier_id: null, supplier_code: '', supplier_name: '', supplier_description: '' },
    ...{ supplier_phone: '', supplier_email: '', supplier_website: '' },
    ...{ supplier_addr_line_1: '', supplier_addr_line_2: '' },
    ...{ supplier_post_code: '', supplier_city: '', supplier_country: '' },
    ...{ supplier_is_supplier: 0, supplier_is_manufacturer: 0, supplier_is_sub_contractor: 0 },
  };
}
