import { Component, inject } from '@angular/core';
import { FreeTable, FreetableRow } from '../../../components/free-tables/free-table';
import { FreeTableScreen } from '../../../components/free-tables/free-table-screen';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { RIGHTS } from '../../../providers/records/site-config';
import { WORK_ORDERS_API } from '../../../providers/records/work-order-paths';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    /** The table's name and description, and the work order's id. */
    WoFreetablesPage: Opening<{ freetable: string; code: number; title: string }>;
  }
}

/** The rows of one of the tables that the site adds to its work orders. */
@Component({
  selector: 'page-wo-freetables',
  imports: [FreeTableScreen],
  template: `
    <free-table-screen
      form="WoFreetablesFormPage"
      [table]="table"
      [heading]="params.title"
      [editable]="mayEdit"
      [newRow]="newRow"
    />
  `,
})
export class WoFreetablesPage {
  protected readonly params = pageParams<'WoFreetablesPage'>();
  readonly mayEdit = inject(AuthProvider).getUserRight(RIGHTS.execution) > 1;
  readonly table = new FreeTable(WORK_ORDERS_API, this.params.code, this.params.freetable);

  /** The server wants all ten values, also of columns that the site doesn't use. */
  protected readonly newRow: FreetableRow = {
    [`${this.params.freetable}_id`]: null,
    ...Object.fromEntries(Array.from({ length: 10 }, (_, at) => [`${this.params.freetable}_field_${at + 1}`, ''])),
  };
}
