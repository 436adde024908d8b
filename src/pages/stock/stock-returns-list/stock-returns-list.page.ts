import { Component, inject } from '@angular/core';
import { DocumentList, DocumentRow } from '../../../components/document/document-list';
import { DocumentListScreen } from '../../../components/document/document-list.component';
import { DialogProvider } from '../../../providers/dialog-provider';
import type { Opening } from '../../../providers/navigation/pages';
import { RETURNS } from '../return';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    StockReturnsListPage: Opening;
  }
}

interface ReturnRow extends DocumentRow {
  /** The requester. */
  employee_code: string;
  employee_name: string;
  issue_id: number;
}

@Component({
  selector: 'page-stock-returns-list',
  imports: [DocumentListScreen],
  template: '<document-list heading="LIST_OF_RETURNS" [of]="returns" />',
})
export class StockReturnsListPage {
  private readonly dialogCtrl = inject(DialogProvider);

  readonly returns = new DocumentList<ReturnRow>({
    kind: 'return',
    path: RETURNS,
    statuses: [0, 5, 6],
    opens: (id) => ({ page: 'StockReturnsCreatePage', params: { id } }),
    name: ({ employee_code, employee_name }) => `${employee_code} ${employee_name}`,
    more: ({ issue_id }) => `${this.dialogCtrl.text('ISSUE')} ${issue_id}`,
    lostOnRefresh: 'card',
  });

  /** A return that was taken further may no longer belong under the chosen status. */
  ionViewWillEnter(): void {
    void this.returns.list.initializeList();
  }
}
