import { booleanAttribute, Component, inject, input, OnInit } from '@angular/core';
import { DialogProvider } from '../../providers/dialog-provider';
import { Navigation } from '../../providers/navigation/navigation';
import { LoadedRecord } from '../load-state/loaded-record';
import { SCREEN_PARTS } from '../screen-parts';
import type { FreeTable, FreetableRow } from './free-table';
import { FreeTableRows } from './free-table-rows';

/** The whole screen of a table that the site adds to its records. */
@Component({
  selector: 'free-table-screen',
  imports: [SCREEN_PARTS, FreeTableRows],
  template: `
    <page-header [heading]="heading()" />
    <ion-content>
      @if (record.value; as table) {
        @if (table.items.length) {
          <ion-list class="rows">
            <free-table-rows
              [table]="table"
              [editable]="editable()"
              (editLines)="editLines($event)"
              (deleteLines)="deleteLines($event)"
            />
          </ion-list>
        } @else {
          <div class="notice">
            <ion-icon name="file-tray-outline" aria-hidden="true" />
            <p>{{ 'NO_ENTRIES' | translate }}</p>
            <p>{{ columns }}</p>
          </div>
        }
      } @else {
        <load-state [of]="record" />
      }
    </ion-content>
    @if (editable()) {
      <ion-footer>
        <div class="actions">
          <ion-button [disabled]="!record.value" (click)="editLines()">{{ 'ADD' | translate }}</ion-button>
        </div>
      </ion-footer>
    }
  `,
  styles: ':host { display: contents; }',
})
export class FreeTableScreen implements OnInit {
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);

  readonly table = input.required<FreeTable>();
  readonly heading = input.required<string>();
  readonly editable = input(false, { transform: booleanAttribute });
  /** The screen with the form for a row, and what a new row starts with. */
  readonly form = input.required<'WoFreetablesFormPage' | 'AssetRegisterFreetableFormPage'>();
  readonly newRow = input<FreetableRow>({});

  protected readonly record = new LoadedRecord(async () => {
    await this.table().load();
    return this.table();
  });

  /** What an empty table is for. */
  protected get columns(): string {
    return this.table()
      .fields.map(({ field_description }) => field_description)
      .join(', ');
  }

  ngOnInit(): void {
    void this.record.load();
  }

  /** Opens a row, or a new one; the form saves it into the table. */
  async editLines(tapped?: FreetableRow): Promise<void> {
    if (tapped && !(await this.navigation.mayOpen(this.form()))) return;
    const row = tapped ? this.table().find(tapped) : this.newRow();
    if (row) await this.navigation.openModal(this.form(), { table: this.table(), title: this.heading(), row });
  }

  async deleteLines(row: FreetableRow): Promise<void> {
    const isDeleted = await this.record.change({
      ask: () => this.dialogCtrl.stdConfirm('ALERT', 'ARE_YOU_SURE', 'OK', 'CANCEL'),
      send: () => this.table().remove(row),
      about: (table) => table.find(row),
      deletes: true,
    });
    if (isDeleted) void this.dialogCtrl.presentToast('SUCCESSFULLY_DELETED');
  }
}
