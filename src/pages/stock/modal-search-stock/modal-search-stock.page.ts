import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { PageHeader } from '../../../components/page-header/page-header';
import { ListRow } from '../../../components/paged-list/list-row';
import { PagedListComponent } from '../../../components/paged-list/paged-list.component';
import { RecordLabel } from '../../../components/record-label';
import { MOBILE } from '../../../providers/eam-server';
import type { CodeName } from '../../../providers/login';
import { Navigation } from '../../../providers/navigation/navigation';
import { serverList } from '../../pickers/server-list';

/** Chooses a stock. */
@Component({
  selector: 'page-modal-search-stock',
  imports: [IonItem, ListRow, PagedListComponent, PageHeader, RecordLabel],
  changeDetection: ChangeDetectionStrategy.Eager,
  template: `
    <page-header title="STOCKS" />
    <paged-list noRefresh>
      <ion-item *listRow="let stock of locations" button [detail]="false" (click)="getLocation(stock)">
        <record-label [row]="stock" />
      </ion-item>
    </paged-list>
  `,
})
export class ModalSearchStockPage {
  private readonly navigation = inject(Navigation);

  readonly locations = serverList<CodeName>(`${MOBILE}/assets/locations`, (page, q) => ({ page, q, type: 'stock' }));

  constructor() {
    void this.locations.initializeList();
  }

  getLocation({ id, code, name }: CodeName): void {
    void this.navigation.closePage(this, { id, code, name });
  }
}
