import { Component, inject } from '@angular/core';
import { PagedList } from '../../../components/paged-list/paged-list';
import { RecordLabel } from '../../../components/record-label';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import type { CodeName } from '../../../providers/code-name';
import { EamServer, Items } from '../../../providers/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import type { Opening } from '../../../providers/navigation/pages';
import { refusedWith, RequestFailure } from '../../../providers/request-failure';
import { sameValue } from '../../../providers/same-value';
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
    <page-header title="SUPPLIERS">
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

  readonly suppliers = new PagedList<CodeName>({
    load: (page, text) => this.load(page, text),
    offlineWhen: 'network',
    lostOnRefresh: 'card',
    lostOnNextPage: 'toast',
  });

  ionViewWillEnter(): void {
    const left = this.navigation.takeHandBack<SupplierHandBack>(this, 'supplier');
    const row = left && this.suppliers.rows.find(({ id }) => sameValue(id, left.id));
    if (row) Object.assign(row, { code: left.code, name: left.name });
    else if (left || !this.suppliers.rows.length) void this.suppliers.initializeList();
  }

  getItem({ code }: CodeName): void {
    void this.navigation.push('PurchaseSuppliersPage', { code });
  }

  newSupplier(): void {
    void this.navigation.push('PurchaseSuppliersCreatePage');
  }

  private async load(p: number, q: string): Promise<CodeName[]> {
    try {
      const { data } = await this.server.get<Items<CodeName>>(SUPPLIERS, { query: { p, q }, timeout: 10_000 });
      return data.items;
    } catch (failure) {
      // So a server without the register answers: there is nothing to stay for.
      if (this.suppliers.rows.length || !refusedWith(failure, 400)) throw failure;
      await this.navigation.closePage(this);
      const { status, message } = failure as RequestFailure;
      throw new RequestFailure({ status, body: { error: { code: 405, message } } });
    }
  }
}
