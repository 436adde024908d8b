/*
 * Lists where a mould has been used, page by page as the list asks for more. The asset code from
 * the navigation sets both the heading and the address of the list, which starts loading in the
 * constructor. A scanned code becomes the search text of that same list. A use without an end
 * shows just its start, and a quantity of 0 is shown while a missing one is not.
 */
import { Component, inject } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { DialogProvider } from '../../../providers/dialog-provider';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { QrScannerProvider } from '../../../providers/qr-scanner-provider';
import { longList } from '../long-list';
import { mouldPath, MouldUse } from '../mould';

/**
 * The type argument makes the asset code part of opening this page, and pageParams reads it back
 * with the same type.
 */
declare module '../../../providers/navigation/pages' {
  interface Pages {
    AssetMouldHistoryPage: Opening<{ asset_code: string }>;
  }
}

/** On which machines a mould has been, when, and what it made there. */
@Component({
  selector: 'page-asset-mould-history',
  imports: [SCREEN_PARTS, IonBadge],
  template: `
    <page-header [heading]="('HISTORY' | translate) + ' ' + asset_code" [bell]="false" />
    <paged-list>
      <ion-button beside slot="end" fill="clear" [attr.aria-label]="'SCAN' | translate" (click)="scanQRcode()">
        <ion-icon slot="icon-only" name="qr-code" />
      </ion-button>
      <ion-item *listRow="let use of uses">
        <ion-label>
          <h2>{{ use.to_asset_code }} {{ use.to_asset_name }}</h2>
          <p>
            {{ use.use_start_time | time }}
            @if (use.use_end_time | time; as end) {
              – {{ end }}
            }
          </p>
          <p>{{ use.use_remarks }}</p>
          @if ((use.use_quantity ?? null) !== null) {
            <ion-badge color="light">{{ 'QUANTITY' | translate }}: {{ use.use_quantity }}</ion-badge>
          }
        </ion-label>
      </ion-item>
    </paged-list>
  `,
})
export class AssetMouldHistoryPage {
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly qrscanner = inject(QrScannerProvider);

  /**
   * Must stay above the list: fields are set in the order they are written, and the address of the
   * list is built from this code.
   */
  readonly asset_code = pageParams<'AssetMouldHistoryPage'>().asset_code;
  readonly uses = longList<MouldUse>(`${mouldPath(this.asset_code)}/history`);

  constructor() {
    void this.uses.initializeList();
  }

  async scanQRcode(): Promise<void> {
    const text = await this.qrscanner.scanText(this.dialogCtrl.text('SCAN_QR_CODE_ASSET'));
    // An empty scan leaves the list as it stands instead of searching for nothing.
    if (text) await this.uses.search(text);
  }
}
