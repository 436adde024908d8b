import { Component } from '@angular/core';
import { DocumentList, DocumentRow } from '../../../components/document/document-list';
import { DocumentListScreen } from '../../../components/document/document-list.component';
import { pageParams } from '../../../providers/navigation/open-page';
import { ISSUES } from '../issue';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    /** With a work order it lists and makes that one's issues only. */
    StockIssuesListPage: Opening<{ wo_id?: number; wo_name?: string }>;
  }
}

interface IssueRow extends DocumentRow {
  creator: string;
  /** Where the parts go, as a text. */
  destination: string;
}

/** The stock issues, or those for one work order. */
@Component({
  selector: 'page-stock-issues-list',
  imports: [DocumentListScreen],
  template: '<document-list heading="LIST_OF_ISSUES" [of]="issues" />',
})
export class StockIssuesListPage {
  private readonly params = pageParams<'StockIssuesListPage'>();

  readonly issues = new DocumentList<IssueRow>({
    kind: 'issue',
    path: ISSUES,
    statuses: [0, 1, 5, 6],
    query: { wo_id: this.params.wo_id ?? null },
    opens: (id) => ({ page: 'StockIssuesCreatePage', params: id ? { id } : { ...this.params } }),
    name: ({ creator }) => creator,
    more: ({ destination }) => destination,
    lostOnRefresh: 'card',
  });

  ionViewWillEnter(): void {
    this.issues.enter();
  }
}
