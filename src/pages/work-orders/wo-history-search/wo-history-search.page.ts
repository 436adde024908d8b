import { Component, inject } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { PagedList } from '../../../components/paged-list/paged-list';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { DataServiceProvider } from '../../../providers/server/data-service-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Data, EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { QrScannerProvider } from '../../../providers/qr-scanner-provider';
import { WorkOrderFilterButton } from '../lists/wo-filter-button';
import { HISTORY } from '../history-work-order';
import { TypeFamilyBar } from '../lists/type-family-bar';
import { filterQuery, isFiltering, noFilter } from '../lists/work-order-filter';
import { WorkOrderItem } from '../lists/work-order-item';
import type { WorkOrderListItem } from '../lists/work-order-list-item';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    WoHistorySearchPage: Opening;
  }
}

type Reply = Data<{ items: WorkOrderListItem[] }>;

/** Searches the closed work orders. Each opening starts afresh. */
@Component({
  selector: 'page-wo-history-search',
  imports: [SCREEN_PARTS, IonButtons, TypeFamilyBar, WorkOrderFilterButton, WorkOrderItem],
  templateUrl: './wo-history-search.page.html',
  styles: `
    /* The bar over the list must not cover its end. */
    :host {
      --list-end: 72px;
    }
  `,
})
export class WoHistorySearchPage {
  private readonly server = inject(EamServer);
  private readonly dataService = inject(DataServiceProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly qrscanner = inject(QrScannerProvider);

  filters = noFilter('history');
  type_type = '';

  readonly wos = new PagedList<WorkOrderListItem>({
    load: (page, text) => this.load(page, text),
    beforeRefresh: () => this.dataService.clearGroup('searchHistoryWorkOrders'),
  });

  ionViewWillEnter(): void {
    if (!this.wos.rows.length) void this.wos.initializeList();
  }

  get isNarrowed(): boolean {
    return isFiltering(this.filters) || !!this.type_type;
  }

  showAll(): void {
    this.filters = noFilter('history');
    this.type_type = '';
  }

  openHistoryWO(wo: WorkOrderListItem): void {
    void this.navigation.push('WoHistoryPage', wo);
  }

  async scanQRcode(): Promise<void> {
    const text = await this.qrscanner.scanText(this.dialogCtrl.text('SCAN_QR_CODE_ASSET'));
    if (text) await this.wos.search(text.trim());
  }

  /** The server takes the number of a later page by another name. */
  private async load(page: number, q: string): Promise<WorkOrderListItem[]> {
    const query = { q, ...filterQuery(this.filters), type_type: this.type_type };
    const { data } =
      page === 1
        ? await this.dataService.browseHistoryWorkOrders<Reply>(page, query)
        : await this.server.get<Reply>(HISTORY, { query: { page, ...query }, timeout: 10_000 });
    return data.items;
  }
}
