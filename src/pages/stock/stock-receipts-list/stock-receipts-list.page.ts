import { Component } from '@angular/core';
import { DocumentList, DocumentRow } from '../../../components/document/document-list';
import { DocumentListScreen } from '../../../components/document/document-list.component';
import { RECEIPTS } from '../receipt';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    StockReceiptsListPage: Opening;
  }
}

interface ReceiptRow extends DocumentRow {
  /** Where the parts come from, as a text. */
  origin: string;
}

@Component({
  selector: 'page-stock-receipts-list',
  imports: [DocumentListScreen],
  template: '<document-list heading="LIST_OF_RECEIPTS" [of]="receipts" />',
})
export class StockReceiptsListPage {
  readonly receipts = new DocumentList<ReceiptRow>({
    kind: 'receipt',
    path: RECEIPTS,
    statuses: [0, 5, 6],
    opens: (id) => ({ page: 'StockReceiptsCreatePage', params: { id } }),
    name: ({ origin }) => origin,
  });

  ionViewWillEnter(): void {
    this.receipts.enter();
  }
}
