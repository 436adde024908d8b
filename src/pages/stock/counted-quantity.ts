import { Component, input } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { SCREEN_PARTS } from '../../components/screen-parts';
import { differenceOf, StockAdjustmentDetail } from './adjustment';

/** At the end of an adjustment's line: what was counted, and how far that is from what was expected. */
@Component({
  selector: 'counted-quantity',
  imports: [SCREEN_PARTS, IonBadge],
  template: `
    @let counted = line();
    @if ((counted.adjustment_qty_counted ?? '') !== '') {
      <b>{{ counted.adjustment_qty_counted | figure }} {{ counted.sp_unit }}</b>
      @let difference = differenceOf(counted);
      @if (difference !== undefined) {
        <ion-badge [color]="difference < 0 ? 'danger' : 'secondary'">
          {{ 'DIFF' | translate }} {{ difference > 0 ? '+' : '' }}{{ difference | figure }} {{ counted.sp_unit }}
        </ion-badge>
      }
    }
  `,
  styles: `
    :host {
      display: grid;
      justify-items: end;
      gap: 4px;
    }
  `,
})
export class CountedQuantity {
  readonly line = input.required<StockAdjustmentDetail>();
  protected readonly differenceOf = differenceOf;
}
