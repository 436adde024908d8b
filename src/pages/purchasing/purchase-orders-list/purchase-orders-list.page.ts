import { Component } from '@angular/core';
import { DocumentList, DocumentRow } from '../../../components/document/document-list';
import { DocumentListScreen } from '../../../components/document/document-list.component';
import type { Opening } from '../../../providers/navigation/pages';
import { ORDERS } from '../order';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    PurchaseOrdersListPage: Opening;
  }
}

interface OrderRow extends DocumentRow {
  supplier_code: string;
  supplier_name: string;
  description: string;
}

@Component({
  selector: 'page-purchase-orders-list',
  imports: [DocumentListScreen],
  template: '<document-list heading="LIST_OF_ORDERS" [of]="orders" />',
})
export class PurchaseOrdersListPage {
  readonly orders = new DocumentList<OrderRow>({
    kind: 'order',
    path: ORDERS,
    statuses: [0, 5, 6],
    opens: (id) => ({ page: 'PurchaseOrdersCreatePage', params: { id } }),
    name: ({ supplier_code, supplier_name }) => `${supplier_code} ${supplier_name}`,
    more: ({ description }) => description,
    lostOnRefresh: 'card',
  });

  ionViewWillEnter(): void {
    this.orders.enter();
  }
}
