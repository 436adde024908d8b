import { Component, inject, model, output } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { SCREEN_PARTS } from '../../components/screen-parts';
import { DialogProvider } from '../../providers/dialog-provider';
import { QrScannerProvider } from '../../providers/qr-scanner-provider';

/** Beside the search bar of a list of spare parts: only those in stock, and the scanner. */
@Component({
  selector: 'spare-part-search',
  imports: [SCREEN_PARTS, IonButtons],
  template: `
    <ion-buttons>
      <ion-button
        [fill]="qty_over_0() ? 'solid' : 'clear'"
        [color]="qty_over_0() ? 'light' : undefined"
        [attr.aria-pressed]="qty_over_0() === 1"
        (click)="switchOverZero()"
      >
        {{ 'QUANTITY_OVER_0' | translate }}
      </ion-button>
      <ion-button [attr.aria-label]="'SCAN' | translate" (click)="scanQRcode()">
        <ion-icon slot="icon-only" name="qr-code" />
      </ion-button>
    </ion-buttons>
  `,
  styles: `
    ion-button {
      --border-radius: 10px;
    }
  `,
})
export class SparePartSearch {
  private readonly qrscanner = inject(QrScannerProvider);
  private readonly dialogCtrl = inject(DialogProvider);

  /** 1 leaves out the parts of which there are none. */
  readonly qty_over_0 = model.required<0 | 1>();
  /** The switch has changed: the list has to load again. */
  readonly switched = output();
  readonly scanned = output<string>();

  switchOverZero(): void {
    this.qty_over_0.set(this.qty_over_0() ? 0 : 1);
    this.switched.emit();
  }

  async scanQRcode(): Promise<void> {
    const text = await this.qrscanner.scanText(this.dialogCtrl.text('SCAN_QR_CODE_SP'));
    if (text) this.scanned.emit(text);
  }
}
