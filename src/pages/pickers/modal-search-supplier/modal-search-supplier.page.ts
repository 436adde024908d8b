import { Component, inject } from '@angular/core';
import { RecordLabel } from '../../../components/record-label';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import type { CodeName } from '../../../providers/records/code-name';
import { MOBILE } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { CodeNamePick } from '../picks';
import { pickerList } from '../picker-list';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalSearchSupplierPage: Opening<Record<string, never>, CodeName>;
  }
}

/** Chooses a supplier. */
@Component({
  selector: 'page-modal-search-supplier',
  imports: [SCREEN_PARTS, RecordLabel],
  template: `
    <page-header heading="SELECT_A_SUPPLIER" />
    <paged-list noRefresh>
      <ion-item *listRow="let supplier of suppliers" button [detail]="false" (click)="getSupplier(supplier)">
        <record-label [row]="supplier" />
      </ion-item>
    </paged-list>
  `,
})
export class ModalSearchSupplierPage {
  private readonly navigation = inject(Navigation);

  readonly suppliers = pickerList<CodeNamePick>(`${MOBILE}/purchase/suppliers`, (page, q) => ({ page, q }));

  constructor() {
    void this.suppliers.initializeList();
  }

  getSupplier({ id, code, name }: CodeNamePick): void {
    void this.navigation.closePage<'ModalSearchSupplierPage'>(this, { id, code, name });
  }
}
