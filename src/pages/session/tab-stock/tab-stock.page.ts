import { Component, inject } from '@angular/core';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { HomeTabFrame, Tile } from '../home-tab';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    TabStockPage: Opening;
  }
}

/** The home tab of the store and of purchasing. */
@Component({
  selector: 'page-tab-stock',
  imports: [HomeTabFrame],
  template: '<home-tab heading="STOCK" [tiles]="tiles" />',
})
export class TabStockPage {
  private readonly auth = inject(AuthProvider);

  readonly tiles: Tile[] = [
    { label: 'CATALOGUE_OF_ARTICLES', icon: 'book', shown: this.may(6), page: 'StockTemplateListPage' },
    { label: 'SPARE_PARTS', icon: 'bearing', shown: this.may(14), page: 'StockSparePartsListPage' },
    // Suppliers come early for those who have no catalogue, and after the tools for all others.
    { label: 'SUPPLIERS', icon: 'business', shown: this.may(20) && !this.may(6), page: 'PurchaseSuppliersListPage' },
    { label: 'RECEIPTS', icon: 'arrow-down', shown: this.may(16), page: 'StockReceiptsListPage' },
    { label: 'ISSUES', icon: 'arrow-up', shown: this.may(17), page: 'StockIssuesListPage' },
    { label: 'RETURNS', icon: 'arrow-undo', shown: this.may(18), page: 'StockReturnsListPage' },
    { label: 'ADJUSTMENTS', icon: 'calculator', shown: this.may(19), page: 'StockAdjustmentsListPage' },
    { label: 'TOOLS', icon: 'hammer', shown: this.may(45), page: 'StockToolsListPage' },
    { label: 'SUPPLIERS', icon: 'business', shown: this.may(20) && this.may(6), page: 'PurchaseSuppliersListPage' },
    { label: 'REQUISITIONS', icon: 'copy', shown: this.may(32), page: 'PurchaseRequisitionsListPage' },
    { label: 'PURCHASE_ORDERS', icon: 'cart', shown: this.may(15), page: 'PurchaseOrdersListPage' },
  ];

  private may(right: number): boolean {
    return this.auth.getUserRight(right) > 0;
  }
}
