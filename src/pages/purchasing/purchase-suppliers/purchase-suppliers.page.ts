import { Component, inject } from '@angular/core';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { RecordHead } from '../../../components/record-head';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import type { ValueRow } from '../../../components/value-rows';
import { PhoneCalls } from '../../../platform/phone-calls';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Either, Opening } from '../../../providers/navigation/pages';
import { RIGHTS } from '../../../providers/records/site-config';
import { handBackOf, readSupplier, ROLES, Supplier, SupplierHandBack, SupplierReference } from '../supplier';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    PurchaseSuppliersPage: Opening<Either<{ supplier_code: string }, { code: string }>>;
  }
}

/** A supplier, manufacturer or sub-contractor: how to reach him, whom to talk to, and the parts that he sells. */
@Component({
  selector: 'page-purchase-suppliers',
  imports: [SCREEN_PARTS, RecordHead],
  templateUrl: './purchase-suppliers.page.html',
})
export class PurchaseSuppliersPage {
  private readonly server = inject(EamServer);
  private readonly navigation = inject(Navigation);
  private readonly params = pageParams<'PurchaseSuppliersPage'>();
  protected readonly calls = inject(PhoneCalls);
  readonly ur_20 = inject(AuthProvider).getUserRight(RIGHTS.suppliers);

  private readonly code = this.params.supplier_code ?? this.params.code ?? '';
  readonly record = new LoadedRecord(
    () => readSupplier(this.server, this.code),
    () => `supplier ${this.code}`,
  );

  /** Also brings what the form has changed. */
  ionViewWillEnter(): void {
    const saved = this.navigation.takeHandBack<SupplierHandBack>(
      this,
      'supplier',
      this.record.value?.item.supplier_id ?? undefined,
    );
    // The list would get the old name from a user who goes on back before the answer.
    if (saved && this.record.value) this.record.value.item.supplier_name = saved.name;
    void this.record.load();
  }

  handBack(): SupplierHandBack | undefined {
    return handBackOf(this.record.value?.item);
  }

  protected rows(supplier: Supplier): ValueRow[] {
    return [
      ['EMAIL', supplier.supplier_email],
      ['ADDRESS_LINE_1', supplier.supplier_addr_line_1],
      ['ADDRESS_LINE_2', supplier.supplier_addr_line_2],
      ['POST_CODE', supplier.supplier_post_code],
      ['CITY', supplier.supplier_city],
      ['COUNTRY', supplier.supplier_country],
      ['WEBSITE', supplier.supplier_website],
    ];
  }

  protected roles(supplier: Supplier): string[] {
    return ROLES.filter(({ member }) => Number(supplier[member]) === 1).map(({ label }) => label);
  }

  editSupplier({ supplier_code: code }: Supplier): void {
    void this.navigation.push('PurchaseSuppliersCreatePage', { code });
  }

  getSp({ sp_code }: SupplierReference): void {
    void this.navigation.push('StockSparePartsPage', { sp_code });
  }
}
