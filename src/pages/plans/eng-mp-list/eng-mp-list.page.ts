import { Component, inject } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { PagedList } from '../../../components/paged-list/paged-list';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { DialogProvider } from '../../../providers/dialog-provider';
import { EamServer, Items } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import type { Opening } from '../../../providers/navigation/pages';
import { QrScannerProvider } from '../../../providers/qr-scanner-provider';
import { WorkOrderFilterButton } from '../../work-orders/lists/wo-filter-button';
import { filterQuery, isFiltering, noFilter } from '../../work-orders/lists/work-order-filter';
import { PLANS } from '../maintenance-plan';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    EngMpListPage: Opening;
  }
}

interface PlanRow {
  code: string;
  name: string;
  /** Code and name in one. */
  asset: string;
  /** Of the next operation. */
  time: string;
}

/** The maintenance plans. */
@Component({
  selector: 'page-eng-mp-list',
  imports: [SCREEN_PARTS, IonButtons, WorkOrderFilterButton],
  templateUrl: './eng-mp-list.page.html',
})
export class EngMpListPage {
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly qrscanner = inject(QrScannerProvider);

  filters = noFilter('mp');
  protected readonly isFiltering = isFiltering;
  protected readonly noFilter = noFilter;

  readonly mps = new PagedList<PlanRow>({
    load: (page, text) => this.load(page, text),
    offlineWhen: 'network',
    refreshesOffline: true,
  });

  constructor() {
    void this.mps.initializeList();
  }

  async scanQRcode(): Promise<void> {
    const text = await this.qrscanner.scanText(this.dialogCtrl.text('SCAN_QR_CODE_ASSET'));
    if (text) await this.mps.search(text);
  }

  openMaintenancePlan(plan: PlanRow): void {
    void this.navigation.push('EngMpPage', { ...plan });
  }

  private async load(p: number, q: string): Promise<PlanRow[]> {
    const query = { p, q, ...filterQuery(this.filters) };
    return (await this.server.get<Items<PlanRow>>(PLANS, { query, timeout: 10_000 })).data.items;
  }
}
