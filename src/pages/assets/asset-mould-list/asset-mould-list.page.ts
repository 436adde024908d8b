import { Component, inject } from '@angular/core';
import { RecordLabel } from '../../../components/record-label';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { DialogProvider } from '../../../providers/dialog-provider';
import type { CodeName } from '../../../providers/login';
import { Navigation } from '../../../providers/navigation/navigation';
import type { Opening } from '../../../providers/navigation/pages';
import { QrScannerProvider } from '../../../providers/qr-scanner-provider';
import { longList } from '../long-list';
import { MOULDS } from '../mould';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    AssetMouldListPage: Opening;
  }
}

/** The way to the moulds: by a label or by search. */
@Component({
  selector: 'page-asset-mould-list',
  imports: [SCREEN_PARTS, RecordLabel],
  template: `
    <page-header title="MENU.MOULDS" />
    <paged-list>
      <ion-item *listRow="let mould of moulds" button [detail]="false" (click)="getItem(mould)">
        <record-label [row]="mould" />
      </ion-item>
    </paged-list>
    <ion-footer>
      <div class="actions">
        <ion-button (click)="scanQRcode()">
          <ion-icon slot="start" name="qr-code" aria-hidden="true" />
          {{ 'SCAN' | translate }}
        </ion-button>
      </div>
    </ion-footer>
  `,
})
export class AssetMouldListPage {
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly qrscanner = inject(QrScannerProvider);

  readonly moulds = longList<CodeName>(MOULDS);

  ionViewWillEnter(): void {
    if (!this.moulds.rows.length) void this.moulds.initializeList();
  }

  getItem(mould: CodeName): void {
    void this.navigation.push('AssetMouldPage', { ...mould });
  }

  /** A mould's label holds nothing but its code. */
  async scanQRcode(): Promise<void> {
    const code = await this.qrscanner.scanText(this.dialogCtrl.text('SCAN_QR_CODE_ASSET'));
    if (code) await this.navigation.push('AssetMouldPage', { code });
  }
}
