import { Component, inject } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { API } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { ContractPick } from '../picks';
import { pickerList } from '../picker-list';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalSearchContractPage: Opening<Record<string, never>, ContractPick>;
  }
}

/** Chooses a purchase contract. */
@Component({
  selector: 'page-modal-search-contract',
  imports: [SCREEN_PARTS],
  template: `
    <page-header heading="CONTRACTS" />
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

  readonly items = pickerList<ContractPick>(`${API}/purchase/contracts`, (page, q) => ({
    data_type: 'select',
    page,
    q,
  }));

  constructor() {
    void this.items.initializeList();
  }

  getItem({ id, label }: ContractPick): void {
    void this.navigation.closePage<'ModalSearchContractPage'>(this, { id, label });
  }
}
