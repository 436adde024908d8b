import { Component, inject } from '@angular/core';
import { newerServersOnly } from '../../../components/paged-list/newer-servers-only';
import { PagedList } from '../../../components/paged-list/paged-list';
import { RecordLabel } from '../../../components/record-label';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import type { CodeName } from '../../../providers/records/code-name';
import { EamServer, Items } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import type { Opening } from '../../../providers/navigation/pages';
import { SupplierHandBack, SUPPLIERS } from '../supplier';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    PurchaseSuppliersListPage: Opening;
  }
}

/** The register of suppliers, manufacturers and sub-contractors. */
@Component({
  selector: 'page-purchase-suppliers-list',
  imports: [SCREEN_PARTS, RecordLabel],
  template: `
    <page-header heading="SUPPLIERS">
      <ion-button [attr.aria-label]="'ADD' | translate" (click)="newSupplier()">
        <ion-icon slot="icon-only" name="add" aria-hidden="true" />
      </ion-button>
    </page-header>
    <paged-list>
      <ion-item *listRow="let supplier of suppliers" button [detail]="false" (click)="getItem(supplier)">
        <record-label [row]="supplier" />
      </ion-item>
    </paged-list>
  `,
})
export class PurchaseSuppliersListPage {
  private readonly server = inject(EamServer);
  private readonly navigation = inject(Navigation);
  private readonly whereKnown = newerServersOnly(this);

  readonly suppliers: PagedList<CodeName> = new PagedList<CodeName>({
    load: (p, q) =>
      this.whereKnown(!this.suppliers.rows.length, async () => {
        return (await this.server.get<Items<CodeName>>(SUPPLIERS, { query: { p, q }, timeout: 10_000 })).data.items;
      }),
    offlineWhen: 'network',
    lostOnRefresh: 'card',
    lostOnNextPage: 'toast',
  });

  ionViewWillEnter(): void {
    const back = this.navigation.takeHandBack<SupplierHandBack>(this, 'supplier');
    this.suppliers.takeBack(back, (row, { code, name }) => ({ ...row, code, name }));
  }

  getItem({ code }: CodeName): void {
    void this.navigation.push('PurchaseSuppliersPage', { code });
  }

  newSupplier(): void {
    void this.navigation.push('PurchaseSuppliersCreatePage');
  }
}
