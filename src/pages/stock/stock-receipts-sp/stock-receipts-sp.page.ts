import { Component, inject } from '@angular/core';
import { LineEditor } from '../../../components/document/line-editor';
import { LineState } from '../../../components/document/line-state';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { pageParams } from '../../../providers/navigation/open-page';
import { CONFIG } from '../../../providers/records/site-config';
import { RECEIPTS, StockReceiptDetail } from '../receipt';
import type { Opening } from '../../../providers/navigation/pages';
import type { LineParams } from '../../../components/document/document';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    StockReceiptsSpPage: Opening<LineParams<StockReceiptDetail> & { stock_code: string }>;
  }
}

/** A line of a receipt: which part comes in, how many, and at which price. */
@Component({
  selector: 'page-stock-receipts-sp',
  imports: [SCREEN_PARTS, LineEditor],
  template: `
    <line-editor [of]="line" [parts]="parts">
      <text-row type="number" label="UNIT_PRICE" [unit]="currency" [(value)]="line.value.receipt_sp_unit_price" />
    </line-editor>
  `,
})
export class StockReceiptsSpPage {
  /** What the part picker offers. */
  readonly parts = { stock_code: pageParams<'StockReceiptsSpPage'>().stock_code, list: 'receipt' } as const;
  readonly currency = inject(BasicDataProvider).config(CONFIG.currency);

  readonly line = new LineState<StockReceiptDetail>({
    kind: 'receipt',
    path: RECEIPTS,
    blank: () => ({
      ...{ receipt_details_id: '', receipt_qty: '', receipt_sp_unit_price: '' },
      ...{ sp_code: '', sp_name: '', sp_specification: '', sp_storage_bin: '', sp_unit: '' },
    }),
    form: ({ sp_code, receipt_qty, receipt_sp_unit_price }) => ({ sp_code, receipt_qty, receipt_sp_unit_price }),
    quantity: 'receipt_qty',
    together: ['receipt_sp_unit_price'],
    freefields: 'sp_receipt_details',
  });
}
