import { Component, inject } from '@angular/core';
import { LineEditor } from '../../../components/document/line-editor';
import { LineState } from '../../../components/document/line-state';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { BasicDataProvider } from '../../../providers/basic-data-provider';
import { Direction, pageParams } from '../../../providers/navigation/open-page';
import { RECEIPTS, StockReceiptDetail } from '../receipt';

/** A line of a receipt: which part comes in, how many, and at which price. */
@Component({
  selector: 'page-stock-receipts-sp',
  imports: [SCREEN_PARTS, LineEditor],
  template: `
    <line-editor [of]="line" [parts]="parts">
      <ion-item>
        <ion-input
          type="number"
          inputmode="decimal"
          step="any"
          enterkeyhint="done"
          labelPlacement="stacked"
          [label]="'UNIT_PRICE' | translate"
          [(ngModel)]="line.value.receipt_sp_unit_price"
        >
          <span slot="end">{{ currency }}</span>
        </ion-input>
      </ion-item>
    </line-editor>
  `,
})
export class StockReceiptsSpPage {
  /** What the part picker offers. */
  readonly parts = { stock_code: pageParams<{ stock_code: string }>().stock_code, list: 'receipt' };
  currency = '';

  readonly line = new LineState<StockReceiptDetail>({
    kind: 'receipt',
    path: RECEIPTS,
    blank: () => ({
      ...{ receipt_details_id: '', receipt_qty: '', receipt_sp_unit_price: '' },
      ...{ sp_code: '', sp_name: '', sp_specification: '', sp_storage_bin: '', sp_unit: '' },
    }),
    form: ({ sp_code, receipt_qty, receipt_sp_unit_price }) => ({ sp_code, receipt_qty, receipt_sp_unit_price }),
    quantity: 'receipt_qty',
    freefields: 'sp_receipt_details',
  });

  constructor() {
    void inject(BasicDataProvider)
      .getConfig(12)
      .then((value) => (this.currency = value));
  }

  canLeave(direction: Direction): boolean | Promise<boolean> {
    return this.line.canLeave(direction);
  }
}
