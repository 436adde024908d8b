import { Component, inject, input } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { TranslatePipe } from '@ngx-translate/core';
import type { Freefield, FreefieldType } from '../providers/records/basic-data';
import { FreefieldText } from './freefields/freefield-text';

/** A date, or a value of a field that the site has defined. */
interface TypedValue {
  type: FreefieldType;
  value: string | number;
}

/** A label (a translation key, or a text of the site), and the parts of its value. */
export type ValueRow = [label: string, ...value: (string | number | TypedValue | null | undefined)[]];

/** A day as the server writes it, for the user to read in their own form. */
export function day(value: string): TypedValue {
  return { type: 'date', value };
}

/** What a record says, for an `ion-list`: a row for each value that there is. */
@Component({
  selector: 'value-rows',
  imports: [IonItem, IonLabel, TranslatePipe],
  template: `
    @for (row of rows(); track $index) {
      @if (textOf(row); as text) {
        <ion-item>
          <ion-label>{{ row[0] | translate }}</ion-label>
          <span slot="end" class="value">{{ text }}</span>
        </ion-item>
      }
    }
  `,
})
export class ValueRows {
  private readonly freefields = inject(FreefieldText);

  readonly rows = input.required<ValueRow[]>();

  protected textOf([, ...value]: ValueRow): string {
    return value
      .map((part) => (typeof part === 'object' && part ? this.freefields.of(part, part.value) : part))
      .filter((part) => part != null && part !== '')
      .join(' ');
  }
}

/** The rows of the fields that the site has defined; one without a value has no row, whatever its unit. */
export function freefieldRows(fields: Freefield[], record: object): ValueRow[] {
  const values = record as Record<string, string | number | null | undefined>;
  return fields.flatMap(({ name, type, description, unit }): ValueRow[] => {
    const value = values[name];
    return value == null || value === '' ? [] : [[description, { type, value }, unit]];
  });
}
