import { Component } from '@angular/core';
import { DocumentList, DocumentRow } from '../../../components/document/document-list';
import { DocumentListScreen } from '../../../components/document/document-list.component';
import type { Opening } from '../../../providers/navigation/pages';
import { ADJUSTMENTS } from '../adjustment';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    StockAdjustmentsListPage: Opening;
  }
}

interface AdjustmentRow extends DocumentRow {
  description: string;
}

@Component({
  selector: 'page-stock-adjustments-list',
  imports: [DocumentListScreen],
  template: '<document-list heading="LIST_OF_ADJUSTMENTS" [of]="adjustments" />',
})
export class StockAdjustmentsListPage {
  readonly adjustments = new DocumentList<AdjustmentRow>({
    kind: 'adjustment',
    path: ADJUSTMENTS,
    statuses: [0, 6],
    opens: (id) => ({ page: 'StockAdjustmentsCreatePage', params: { id } }),
    name: ({ description }) => description,
    lostOnRefresh: 'card',
  });

  ionViewWillEnter(): void {
    this.adjustments.enter();
  }
}
