import { Component, input } from '@angular/core';
import { SCREEN_PARTS } from '../../components/screen-parts';

/** A label (a translation key, or a text of the site), and the parts of its value. */
export type ValueRow = [label: string, ...value: (string | number | null | undefined)[]];

/** What a record says, for an `ion-list`: a row for each value that there is. */
@Component({
  selector: 'value-rows',
  imports: [SCREEN_PARTS],
  template: `
    @for (row of rows(); track row[0]) {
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
