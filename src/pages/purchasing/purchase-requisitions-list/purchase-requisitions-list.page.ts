import { Component, inject } from '@angular/core';
import { DocumentList, DocumentRow } from '../../../components/document/document-list';
import { DocumentListScreen } from '../../../components/document/document-list.component';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { RIGHTS } from '../../../providers/records/site-config';
import { REQUISITIONS } from '../requisition';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    /** All requisitions, or those of a work order. */
    PurchaseRequisitionsListPage: Opening<{ wo_id?: number; wo_name?: string }>;
  }
}

interface RequisitionRow extends DocumentRow {
  description: string;
}

@Component({
  selector: 'page-purchase-requisitions-list',
  imports: [DocumentListScreen],
  template: '<document-list heading="LIST_OF_REQUISITIONS" [of]="requisitions" [canCreate]="ur_32 > 1" />',
})
export class PurchaseRequisitionsListPage {
  readonly ur_32 = inject(AuthProvider).getUserRight(RIGHTS.requisitions);

  readonly requisitions = new DocumentList<RequisitionRow>({
    kind: 'requisition',
    path: REQUISITIONS,
    statuses: [0, 5, 6],
    query: { wo_id: pageParams<'PurchaseRequisitionsListPage'>().wo_id ?? null },
    opens: (id) => ({ page: 'PurchaseRequisitionsCreatePage', params: { id } }),
    name: ({ description }) => description,
    lostOnRefresh: 'card',
  });

  ionViewWillEnter(): void {
    this.requisitions.enter();
  }
}
