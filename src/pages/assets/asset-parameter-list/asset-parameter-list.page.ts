import { Component, inject } from '@angular/core';
import { RecordLabel } from '../../../components/record-label';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { DialogProvider } from '../../../providers/dialog-provider';
import type { CodeName } from '../../../providers/login';
import { Navigation } from '../../../providers/navigation/navigation';
import type { Opening } from '../../../providers/navigation/pages';
import { QrScannerProvider } from '../../../providers/qr-scanner-provider';
import { longList } from '../long-list';
import { PARAMETERS } from '../parameter';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    AssetParameterListPage: Opening;
  }
}

/** The way to any measuring point of the plant: by its label or by search. */
@Component({
  selector: 'page-asset-parameter-list',
  imports: [SCREEN_PARTS, RecordLabel],
  template: `
    <page-header title="PARAMETERS" />
    <paged-list>
      <ion-item *listRow="let parameter of parameters" button [detail]="false" (click)="getItem(parameter)">
        <record-label [row]="parameter" />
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
export class AssetParameterListPage {
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly qrscanner = inject(QrScannerProvider);

  readonly parameters = longList<CodeName>(PARAMETERS);

  ionViewWillEnter(): void {
    if (!this.parameters.rows.length) void this.parameters.initializeList();
  }

  getItem(parameter: CodeName): void {
    void this.navigation.push('AssetParameterPage', { ...parameter });
  }

  async scanQRcode(): Promise<void> {
    const code = await this.qrscanner.scanText(this.dialogCtrl.text('SCAN_QR_CODE_PARAMETER'));
    if (code) await this.navigation.push('AssetParameterPage', { code });
  }
}
