import { booleanAttribute, Component, inject, input, output } from '@angular/core';
import type { FreefieldType } from '../../providers/records/basic-data';
import { FreefieldText } from '../freefields/freefield-text';
import { SCREEN_PARTS } from '../screen-parts';
import type { FreeTable, FreetableField, FreetableRow } from './free-table';

/** The rows of a free table, each headed by its first column: ten columns wouldn't stand side by side on a phone. */
@Component({
  selector: 'free-table-rows',
  imports: [SCREEN_PARTS],
  template: `
    @for (row of table().items; track row) {
      <ion-item [button]="editable()" [detail]="false" (click)="editable() && editLines.emit(row)">
        <ion-label>
          @for (field of table().fields; track field.field_name) {
            @let value = textOf(field, row);
            @if ($first) {
              <h2>{{ value }}</h2>
            } @else {
              <p>
                {{ field.field_description }}: <b>{{ value }}</b> {{ value ? field.unit : '' }}
              </p>
            }
          }
        </ion-label>
        @if (editable()) {
          <ion-button
            slot="end"
            size="default"
            fill="clear"
            color="danger"
            [attr.aria-label]="'DELETE' | translate"
            (click)="$event.stopPropagation(); deleteLines.emit(row)"
          >
            <ion-icon slot="icon-only" name="trash" />
          </ion-button>
        }
      </ion-item>
    }
  `,
  styles: 'b { color: var(--ion-text-color); font-weight: 500; }',
})
export class FreeTableRows {
  private readonly freefields = inject(FreefieldText);

  readonly table = input.required<FreeTable>();
  readonly editable = input(false, { transform: booleanAttribute });
  readonly editLines = output<FreetableRow>();
  readonly deleteLines = output<FreetableRow>();

  protected textOf({ field_name, field_type }: FreetableField, row: FreetableRow): string {
    return this.freefields.of({ type: field_type as FreefieldType }, row[field_name]);
  }
}
