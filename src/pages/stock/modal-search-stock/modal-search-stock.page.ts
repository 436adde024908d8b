import { Component, inject } from '@angular/core';
import { RecordLabel } from '../../../components/record-label';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import type { CodeName } from '../../../providers/records/code-name';
import { MOBILE } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pickerList } from '../../pickers/picker-list';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalSearchStockPage: Opening<Record<string, never>, CodeName>;
  }
}

/** Chooses a stock. */
@Component({
  selector: 'page-modal-search-stock',
  imports: [SCREEN_PARTS, RecordLabel],
  template: `
    <page-header heading="STOCKS" />
    <paged-list noRefresh>
      <ion-item *listRow="let stock of locations" button [detail]="false" (click)="getLocation(stock)">
        <record-label [row]="stock" />
      </ion-item>
    </paged-list>
  `,
})
export class ModalSearchStockPage {
  private readonly navigation = inject(Navigation);

  readonly locations = pickerList<CodeName>(`${MOBILE}/assets/locations`, (page, q) => ({ page, q, type: 'stock' }));

  constructor() {
    void this.locations.initializeList();
  }

  getLocation({ id, code, name }: CodeName): void {
    void this.navigation.closePage<'ModalSearchStockPage'>(this, { id, code, name });
  }
}
