import { Component, inject } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { serverList } from '../../../components/paged-list/server-list';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { DialogProvider } from '../../../providers/dialog-provider';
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
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly qrscanner = inject(QrScannerProvider);

  filters = noFilter('mp');
  protected readonly isFiltering = isFiltering;
  protected readonly noFilter = noFilter;

  readonly mps = serverList<PlanRow>(PLANS, (p, q) => ({ p, q, ...filterQuery(this.filters) }), {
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
}
