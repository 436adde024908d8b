import { Component, inject } from '@angular/core';
import { Action } from '../../providers/action';
import { DialogProvider } from '../../providers/dialog-provider';
import { Draft } from '../../providers/draft';
import { Navigation } from '../../providers/navigation/navigation';
import { Direction, OpenPage } from '../../providers/navigation/open-page';
import { SCREEN_PARTS } from '../screen-parts';
import type { FreeTable, FreetableRow } from './free-table';
import { FreeTableFields } from './free-table-fields';

/** What the form of a free table's row is opened with. */
export interface FreeTableFormParams {
  table: FreeTable;
  row: FreetableRow;
  title: string;
}

/** The whole screen that adds a row to a free table, or changes one. It stays open until the server has the row. */
@Component({
  selector: 'free-table-form',
  imports: [SCREEN_PARTS, FreeTableFields],
  template: `
    <page-header [heading]="title" />
    <ion-content>
      <free-table-fields [fields]="table.fields" [row]="row.value" />
    </ion-content>
    <form-footer [disabled]="saving.busy" (save)="saveItem()" />
  `,
  styles: ':host { display: contents; }',
})
export class FreeTableForm {
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly page = inject(OpenPage);
  private readonly params = this.page.params as FreeTableFormParams;
  protected readonly saving = new Action();

  protected readonly title = this.params.title;
  protected readonly table = this.params.table;
  protected readonly row = new Draft({ ...this.params.row });

  /** What has been deleted since is for the server to refuse. */
  private readonly read = async () => {
    await this.table.load();
    return this.table.find(this.row.value) ?? this.row.toJSON();
  };

  constructor() {
    this.page.parts.push(this);
  }

  async saveItem(): Promise<void> {
    await this.saving.run(async () => {
      const isStored = this.table.isStored(this.row.value);
      if (isStored) await this.row.store(this.read, (row) => this.table.save(row));
      else {
        const saved = this.row.saving();
        saved(await this.table.save(this.row.value));
      }
      void this.dialogCtrl.presentToast(isStored ? 'SUCCESSFULLY_UPDATED' : 'SUCCESSFULLY_SAVED');
      // What was typed meanwhile has yet to be saved.
      if (!this.row.changed) await this.navigation.closePage(this.page.instance ?? this);
    });
  }

  canLeave(direction: Direction): boolean | Promise<boolean> {
    return this.dialogCtrl.mayLeave(direction, this.row.changed);
  }
}
