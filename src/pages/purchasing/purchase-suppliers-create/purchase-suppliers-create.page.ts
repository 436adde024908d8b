import { Component, inject } from '@angular/core';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { CodeField } from '../../../components/code-field/code-field';
import { sameContent } from '../../../components/document/same-content';
import { FreefieldRow } from '../../../components/freefields/freefield-row';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { RichText } from '../../../components/rich-text/rich-text';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { BasicDataProvider } from '../../../providers/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Draft } from '../../../providers/draft';
import { Data, EamServer, Items } from '../../../providers/eam-server';
import type { CodeName } from '../../../providers/login';
import { Navigation } from '../../../providers/navigation/navigation';
import { Direction, pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { isOffline } from '../../../providers/request-failure';
import { handBackOf, readSupplier, ROLES, Supplier, SUPPLIER_FORMS, SupplierHandBack, SUPPLIERS } from '../supplier';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    /** Without a code it adds a supplier. */
    PurchaseSuppliersCreatePage: Opening<{ code?: string }>;
  }
}

type Stored = Pick<Supplier, 'supplier_id' | 'supplier_code'>;

/** Adds a supplier to the register, or changes one. */
@Component({
  selector: 'page-purchase-suppliers-create',
  imports: [SCREEN_PARTS, CodeField, FreefieldRow, IonCheckbox, RichText],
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
  readonly record = new LoadedRecord(async () => new Draft((await readSupplier(this.server, this.code!)).item));
  /** The new supplier whose creation had no answer: it may be there. */
  private lost?: Supplier;

  constructor() {
    if (this.code === undefined) this.record.value = new Draft(noSupplier());
    else void this.record.load();
  }

  get isStored(): boolean {
    return this.record.value?.value.supplier_id != null;
  }

  get isComplete(): boolean {
    const supplier = this.record.value?.value;
    if (!supplier?.supplier_name) return false;
    const required = this.freefields.filter((field) => Number(field.required) === 1);
    return required.every(({ name }) => (this.membersOf(supplier)[name] ?? '') !== '');
  }

  /** The site names its members. */
  protected membersOf(supplier: Supplier): Record<string, unknown> {
    return supplier as unknown as Record<string, unknown>;
  }

  async saveItem(): Promise<void> {
    const { value: draft } = this.record;
    if (!draft || !this.isComplete) return;
    await this.saving.run(async () => {
      if (this.isStored) return this.update(draft);
      const saved = draft.saving();
      const sent = { ...draft.value };
      const found = this.lost && (await this.findLost(this.lost));
      const isSame = !this.lost || JSON.stringify(this.lost) === JSON.stringify(sent);
      const stored = found || (await this.create(sent));
      this.lost = undefined;
      // The form stays: the new supplier shows the code that the server gave it.
      saved(stored);
      if (!isSame && found) return this.update(draft);
      void this.dialogCtrl.stdAlert('SUCCESS', 'SUPPLIER_SUCCESSFULLY_CREATED', 'OK');
    });
  }

  canLeave(direction: Direction): boolean | Promise<boolean> {
    return this.dialogCtrl.mayLeave(direction, this.record.value?.changed ?? false);
  }

  handBack(): SupplierHandBack | undefined {
    return this.code === undefined ? handBackOf(this.record.value?.value) : undefined;
  }

  private async update(draft: Draft<Supplier>): Promise<void> {
    const saved = draft.saving();
    await this.server.put(`${SUPPLIER_FORMS}/${encodeURIComponent(draft.value.supplier_code)}`, draft.value);
    saved();
    void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
    if (!draft.changed) await this.navigation.closePage(this);
  }

  private async create(sent: Supplier): Promise<Stored> {
    try {
      const { data } = await this.server.post<Data<{ id: number; new_code: string }>>(`${SUPPLIER_FORMS}/`, sent);
      return { supplier_id: data.id, supplier_code: data.new_code };
    } catch (failure) {
      this.lost = isOffline(failure) ? sent : undefined;
      const found = this.lost && (await this.findLost(sent).catch(() => undefined));
      if (found) return found;
      throw failure;
    }
  }

  /** A supplier who has all that was sent is the one whose answer was lost. */
  private async findLost({ supplier_id: _, supplier_code, ...sent }: Supplier): Promise<Stored | undefined> {
    const timeout = 5_000;
    const query = { p: 1, q: sent.supplier_name };
    const { data } = await this.server.get<Items<CodeName>>(SUPPLIERS, { query, timeout });
    for (const { code } of data.items.filter(({ name }) => name === sent.supplier_name)) {
      const { item } = await readSupplier(this.server, code, timeout);
      if ((!supplier_code || supplier_code === code) && sameContent(sent, item)) {
        return { supplier_id: item.supplier_id, supplier_code: code };
      }
    }
    return undefined;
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
