import { Component, DestroyRef, inject, input, output } from '@angular/core';
import type { CodeName } from '../../providers/records/code-name';
import { DialogProvider } from '../../providers/dialog-provider';
import { API, codeInPath, Data, EamServer } from '../../providers/server/eam-server';
import { Navigation } from '../../providers/navigation/navigation';
import { OpenPage } from '../../providers/navigation/open-page';
import { QrScannerProvider } from '../../providers/qr-scanner-provider';
import { SCREEN_PARTS } from '../screen-parts';

/** A scanned asset comes with its code alone, and once more when the server has told the rest. */
export type PickedAsset = Pick<CodeName, 'code' | 'name'> & Partial<Pick<CodeName, 'id'>>;

/** The asset of a record that is being made: scanned from its label, or searched. */
@Component({
  selector: 'asset-row',
  imports: [SCREEN_PARTS],
  template: `
    <ion-item [class.f_error]="!code() || isUnknown">
      <ion-label (click)="openModalSearchAsset()">
        @if (code()) {
          {{ code() }} {{ name() }}
          @if (isUnknown) {
            <p>{{ 'SELECT_AN_ASSET' | translate }}</p>
          }
        } @else {
          {{ 'SELECT_AN_ASSET' | translate }}
        }
      </ion-label>
      <ion-button slot="end" [attr.aria-label]="'SCAN' | translate" (click)="scanQRcode()">
        <ion-icon slot="icon-only" name="qr-code-outline" />
      </ion-button>
      <ion-button slot="end" fill="outline" [attr.aria-label]="'SEARCH' | translate" (click)="openModalSearchAsset()">
        <ion-icon slot="icon-only" name="search-outline" />
      </ion-button>
    </ion-item>
  `,
  styles: `
    ion-button {
      width: 52px;
      min-height: 48px;
      margin-inline: 8px 0;
    }

    ion-icon {
      font-size: 24px;
    }
  `,
})
export class AssetRow {
  private readonly destroyRef = inject(DestroyRef);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly qrscanner = inject(QrScannerProvider);
  private readonly page = inject(OpenPage, { optional: true });
  private readonly server = inject(EamServer);

  readonly code = input.required<string>();
  readonly name = input<string>();
  /** A scanned code names no asset, or its answer is still on its way. */
  readonly unknown = input(false);
  readonly picked = output<PickedAsset>();
  /** The code whose answer is on its way. */
  private asked?: string;

  protected get isUnknown(): boolean {
    return this.unknown() && this.asked !== this.code();
  }

  async scanQRcode(): Promise<void> {
    const text = await this.qrscanner.scanText(this.dialogCtrl.text('SCAN_QR_CODE_ASSET'));
    const code = text && this.qrscanner.getAssetCode(text).trim();
    if (!code) return;
    this.picked.emit({ code, name: '' });
    const lookingUp = this.lookUp(code);
    this.page?.showWork(lookingUp);
    this.asked = code;
    const asset = await lookingUp;
    if (this.asked === code) this.asked = undefined;
    if (asset && !this.destroyRef.destroyed && this.code() === code) this.picked.emit({ code, ...asset });
  }

  async openModalSearchAsset(): Promise<void> {
    const asset = await this.navigation.openModal('ModalSearchAssetPage', { q: this.code() });
    if (asset) this.picked.emit(asset);
  }

  private async lookUp(code: string): Promise<Omit<PickedAsset, 'code'> | undefined> {
    type Reply = Data<{ item?: { asset_id: number; asset_name?: string } }>;
    try {
      const path = `${API}/assets/register/${codeInPath(code)}`;
      const { item } = (await this.server.get<Reply>(path, { query: { barcode: 1 } })).data;
      return item && { id: item.asset_id, name: item.asset_name ?? '' };
    } catch (failure) {
      console.debug('The scanned asset is unknown', failure);
      return undefined;
    }
  }
}
