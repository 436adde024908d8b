import { Component, computed, input } from '@angular/core';
import { IonList } from '@ionic/angular/ion-list';
import type { FreefieldType } from '../../providers/records/basic-data';
import { FreefieldRow, isPicked } from '../freefields/freefield-row';
import type { FreetableField, FreetableRow } from './free-table';

/** The inputs for one row of a free table, which takes every change at once. */
@Component({
  selector: 'free-table-fields',
  imports: [FreefieldRow, IonList],
  template: `
    <ion-list class="block">
      @for (column of columns(); track column.field.name) {
        <freefield-row
          scanOnly
          [field]="column.field"
          [value]="row()[column.field.name]"
          [required]="column.required && row()[column.field.name] !== undefined"
          [locked]="column.locked"
          (valueChange)="row()[column.field.name] = $event"
        />
      }
    </ion-list>
  `,
})
export class FreeTableFields {
  readonly fields = input.required<FreetableField[]>();
  readonly row = input.required<FreetableRow>();

  protected readonly columns = computed(() =>
    this.fields().map(({ field_name, field_description, field_type, readonly, required, unit }) => ({
      field: { name: field_name, description: field_description, type: field_type as FreefieldType, unit },
      required: Number(required) === 1,
      // A locked column can't be typed into; what is picked stays open to choice.
      locked: Number(readonly) === 1 && !isPicked(field_type),
    })),
  );
}
