import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { PageHeader } from '../../../components/page-header/page-header';
import { ListRow } from '../../../components/paged-list/list-row';
import { PagedListComponent } from '../../../components/paged-list/paged-list.component';
import { API } from '../../../providers/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { ContractPick } from '../picks';
import { serverList } from '../server-list';

/** Chooses a purchase contract. */
@Component({
  selector: 'page-modal-search-contract',
  imports: [IonItem, IonLabel, ListRow, PagedListComponent, PageHeader],
  changeDetection: ChangeDetectionStrategy.Eager,
  template: `
    <page-header title="CONTRACTS" />
    <paged-list noRefresh>
      <ion-item *listRow="let contract of items" button [detail]="false" (click)="getItem(contract)">
        <ion-label
          ><h2>{{ contract.label }}</h2></ion-label
        >
      </ion-item>
    </paged-list>
  `,
})
export class ModalSearchContractPage {
  private readonly navigation = inject(Navigation);

  readonly items = serverList<ContractPick>(`${API}/purchase/contracts`, (page, q) => ({
    data_type: 'select',
    page,
    q,
  }));

  constructor() {
    void this.items.initializeList();
  }

  getItem({ id, label }: ContractPick): void {
    void this.navigation.closePage(this, { id, label });
  }
}
