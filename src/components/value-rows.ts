import { Component, input } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { TranslatePipe } from '@ngx-translate/core';
import type { Freefield } from '../providers/basic-data';
import { freefieldText } from './freefields/freefield-text';

/** A label (a translation key, or a text of the site), and the parts of its value. */
export type ValueRow = [label: string, ...value: (string | number | null | undefined)[]];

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
  readonly rows = input.required<ValueRow[]>();

  protected textOf([, ...value]: ValueRow): string {
    return value.filter((part) => part != null && part !== '').join(' ');
  }
}

/** The rows of the fields that the site has defined; one without a value has no row, whatever its unit. */
export function freefieldRows(fields: Freefield[], record: object, time_format: string): ValueRow[] {
  const values = record as Record<string, unknown>;
  return fields.flatMap((field): ValueRow[] => {
    const text = freefieldText(field, values[field.name], time_format);
    return text ? [[field.description, text, field.unit]] : [];
  });
}
