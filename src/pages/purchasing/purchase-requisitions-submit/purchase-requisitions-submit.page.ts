import { Component, inject } from '@angular/core';
import { RecordLabel } from '../../../components/record-label';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { API } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import type { Opening } from '../../../providers/navigation/pages';
import { WORKFLOWS } from '../../../providers/records/site-config';
import { pickerList } from '../../pickers/picker-list';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    PurchaseRequisitionsSubmitPage: Opening<Record<string, never>, { id: number }>;
  }
}

interface Validator {
  employee_id: number;
  employee_code: string;
  employee_name: string;
}

/** Chooses who is to validate a requisition. */
@Component({
  selector: 'page-purchase-requisitions-submit',
  imports: [SCREEN_PARTS, RecordLabel],
  template: `
    <page-header heading="SUBMIT_REQUISITION_TO" />
    <paged-list noSearch noRefresh>
      <ion-item *listRow="let person of validators" button [detail]="false" (click)="openItem(person)">
        <record-label [row]="{ code: person.employee_code, name: person.employee_name }" />
      </ion-item>
    </paged-list>
  `,
})
export class PurchaseRequisitionsSubmitPage {
  private readonly navigation = inject(Navigation);

  readonly validators = pickerList<Validator>(
    `${API}/admin/validators/${WORKFLOWS.validate_requisitions}`,
    (p, q) => ({ p, q }),
    { offlineWhen: 'networkOnly' },
  );

  constructor() {
    void this.validators.initializeList();
  }

  openItem({ employee_id: id }: Validator): void {
    void this.navigation.closePage<'PurchaseRequisitionsSubmitPage'>(this, { id });
  }
}
