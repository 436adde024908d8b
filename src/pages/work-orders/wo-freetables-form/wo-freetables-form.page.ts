import { Component, inject } from '@angular/core';
import type { FreeTable, FreetableRow } from '../../../components/free-tables/free-table';
import { FreeTableFields } from '../../../components/free-tables/free-table-fields';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    WoFreetablesFormPage: Opening<Params>;
  }
}

interface Params {
  table: FreeTable;
  row: FreetableRow;
  title: string;
}

/** Adds a row to a work order's free table, or changes one. */
@Component({
  selector: 'page-wo-freetables-form',
  imports: [SCREEN_PARTS, FreeTableFields],
  template: `
    <page-header [title]="title" />
    <ion-content>
      <free-table-fields [fields]="table.fields" [row]="row" />
    </ion-content>
    <form-footer [disabled]="saving.busy" (save)="saveItem()" />
  `,
})
export class WoFreetablesFormPage {
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly params = pageParams<'WoFreetablesFormPage'>();
  readonly saving = new Action();

  readonly title = this.params.title;
  readonly table = this.params.table;
  readonly row = { ...this.params.row };

  async saveItem(): Promise<void> {
    await this.saving.run(async () => {
      const isStored = this.table.isStored(this.row);
      await this.table.save(this.row);
      void this.dialogCtrl.presentToast(isStored ? 'SUCCESSFULLY_UPDATED' : 'SUCCESSFULLY_SAVED');
      await this.navigation.closePage(this);
    });
  }
}
