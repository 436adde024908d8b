import { Component, viewChild } from '@angular/core';
import type { LineParams } from '../../../components/document/document';
import { LineEditor } from '../../../components/document/line-editor';
import { LineState } from '../../../components/document/line-state';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { ADJUSTMENTS, StockAdjustmentDetail } from '../adjustment';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    StockAdjustmentsSpPage: Opening<LineParams<StockAdjustmentDetail> & { stock_code: string }>;
  }
}

/** A line of an adjustment: how much of a part was counted. */
@Component({
  selector: 'page-stock-adjustments-sp',
  imports: [SCREEN_PARTS, LineEditor],
  template: `
    @let part = line.value;
    <line-editor heading="ADD_SPARE_PART_ADJUSTMENT" quantityLabel="COUNTED_QUANTITY" [of]="line" [parts]="parts">
      @if (part.sp_code) {
        <ion-item facts>
          <ion-label>{{ 'CURRENT_QUANTITY' | translate }}</ion-label>
          <span slot="end" class="value">{{ part.adjustment_qty_expected | figure }} {{ part.sp_unit }}</span>
        </ion-item>
      }
      <text-row label="REMARKS" [(value)]="part.adjustment_details_remarks" />
    </line-editor>
  `,
})
export class StockAdjustmentsSpPage {
  private readonly editor = viewChild.required(LineEditor);

  /** What the part picker offers. */
  readonly parts = { stock_code: pageParams<'StockAdjustmentsSpPage'>().stock_code, list: 'adjustment' } as const;

  readonly line = new LineState<StockAdjustmentDetail>({
    kind: 'adjustment',
    path: ADJUSTMENTS,
    blank: () => ({
      ...{ adjustment_details_id: '', adjustment_qty_counted: '', adjustment_details_remarks: '' },
      ...{ sp_code: '', sp_name: '', sp_specification: '', sp_storage_bin: '', sp_unit: '' },
    }),
    form: ({ sp_code, adjustment_qty_counted, adjustment_details_remarks }) => ({
      sp_code,
      // An emptied field gives null, which might pass for a count of 0.
      adjustment_qty_counted: adjustment_qty_counted ?? '',
      adjustment_details_remarks,
    }),
    quantity: 'adjustment_qty_counted',
    quantityOptional: true,
    chosen: ({ sp_current_quantity }) => ({ adjustment_qty_expected: sp_current_quantity }),
    listed: true,
    oncePerPart: true,
  });

  ionViewDidEnter(): void {
    if (!this.line.isNew) this.editor().goToQuantity();
  }
}
