import { Component, inject } from '@angular/core';
import { serverList } from '../../../components/paged-list/server-list';
import { LabelledRecord, RecordLabel } from '../../../components/record-label';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { MOBILE } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    AdminEmployeeListPage: Opening;
  }
}

/** All employees, for the administrator. */
@Component({
  selector: 'page-admin-employee-list',
  imports: [SCREEN_PARTS, RecordLabel],
  template: `
    <page-header heading="EMPLOYEES" [bell]="false" />
    <paged-list noRefresh>
      <ion-item *listRow="let employee of employees" button (click)="openItem(employee)">
        <record-label [row]="employee" />
      </ion-item>
    </paged-list>
  `,
})
export class AdminEmployeeListPage {
  private readonly navigation = inject(Navigation);

  readonly employees = serverList<LabelledRecord>(`${MOBILE}/admin/employees`, (p, q) => ({
    ...{ p, q, list: 'all_employee', with_base64: true },
  }));

  constructor() {
    void this.employees.initializeList();
  }

  openItem({ code }: LabelledRecord): void {
    void this.navigation.push('AdminEmployeeCreatePage', { code });
  }
}
