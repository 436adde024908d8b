import { Component, inject } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { serverList } from '../../../components/paged-list/server-list';
import { RecordLabel } from '../../../components/record-label';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { SegmentBar } from '../../../components/segment-bar/segment-bar';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import type { Opening } from '../../../providers/navigation/pages';
import { QrScannerProvider } from '../../../providers/qr-scanner-provider';
import { RIGHTS } from '../../../providers/records/site-config';
import { MovementIcon } from '../movement-icon';
import { ToolListItem, TOOLS } from '../tool';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    StockToolsListPage: Opening;
  }
}

/** The tools: those that the user has, those that are out, those in stock, or all. */
@Component({
  selector: 'page-stock-tools-list',
  imports: [SCREEN_PARTS, IonButtons, MovementIcon, RecordLabel, SegmentBar],
  templateUrl: './stock-tools-list.page.html',
})
export class StockToolsListPage {
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly qrscanner = inject(QrScannerProvider);
  readonly ur_45 = inject(AuthProvider).getUserRight(RIGHTS.tools);

  readonly segments = [
    { value: 'mine', label: 'TOOL_P.I_TOOK' },
    { value: 'issued', label: 'TOOL_ISSUED' },
    { value: 'stock', label: 'TOOL_IN_STOCK' },
    { value: 'all', label: 'ALL' },
  ];
  segment_model = 'all';

  readonly items = serverList<ToolListItem>(TOOLS, (p, q) => ({
    ...{ p, q, list_type: this.segment_model, with_base64: true },
  }));

  /** A tool may have been issued, returned or changed. */
  ionViewWillEnter(): void {
    void this.items.updateList();
  }

  openTool(tool: ToolListItem): void {
    void this.navigation.push('StockToolsViewPage', { ...tool });
  }

  createTool(): void {
    void this.navigation.push('StockToolsCreatePage');
  }

  async scanQRcode(): Promise<void> {
    const text = await this.qrscanner.scanText(this.dialogCtrl.text('SCAN_QR_CODE_TOOL'));
    if (text) await this.items.search(text);
  }
}
