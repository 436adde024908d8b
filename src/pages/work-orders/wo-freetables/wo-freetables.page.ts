import { Component, inject } from '@angular/core';
import { FreeTable, FreetableRow } from '../../../components/free-tables/free-table';
import { FreeTableRows } from '../../../components/free-tables/free-table-rows';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { AuthProvider } from '../../../providers/auth-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { WORK_ORDERS_API } from '../../../providers/work-order-paths';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { RIGHTS } from '../../../providers/site-config';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    WoFreetablesPage: Opening<Params>;
  }
}

interface Params {
  /** The table's name. */
  freetable: string;
  /** The work order's id. */
  code: number;
  title: string;
}

/** The rows of one of the tables that the site adds to its work orders. */
@Component({
  selector: 'page-wo-freetables',
  imports: [SCREEN_PARTS, FreeTableRows],
  template: `
    <page-header [title]="title" />
    <ion-content>
      @if (record.value; as table) {
        <ion-list class="rows">
          <free-table-rows
            [table]="table"
            [editable]="mayEdit"
            (editLines)="editLines($event)"
            (deleteLines)="deleteLines($event)"
          />
        </ion-list>
      } @else {
        <load-state [of]="record" />
      }
    </ion-content>
    @if (mayEdit && record.value) {
      <form-footer label="ADD" (save)="editLines()" />
    }
  `,
})
export class WoFreetablesPage {
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly params = pageParams<'WoFreetablesPage'>();
  private readonly deleting = new Action();

  readonly title = this.params.title;
  private readonly table = new FreeTable(WORK_ORDERS_API, this.params.code, this.params.freetable);
  readonly mayEdit = inject(AuthProvider).getUserRight(RIGHTS.execution) > 1;

  readonly record = new LoadedRecord(async () => {
    await this.table.load();
    return this.table;
  });

  constructor() {
    void this.record.load();
  }

  /** Opens a row, or a new one; the form saves it into the table. */
  editLines(row?: FreetableRow): void {
    const { table, title } = this;
    void this.navigation.openModal('WoFreetablesFormPage', { table, title, row: row ?? this.emptyRow });
  }

  async deleteLines(row: FreetableRow): Promise<void> {
    if (!(await this.dialogCtrl.stdConfirm('ALERT', 'ARE_YOU_SURE', 'OK', 'CANCEL'))) return;
    await this.deleting.run(async () => {
      await this.table.remove(row);
      void this.dialogCtrl.presentToast('SUCCESSFULLY_DELETED');
    });
  }

  /** The server wants all ten values, also of columns that the site doesn't use. */
  private get emptyRow(): FreetableRow {
    const { freetable } = this.params;
    return Object.fromEntries(Array.from({ length: 10 }, (_, at) => [`${freetable}_field_${at + 1}`, '']));
  }
}
