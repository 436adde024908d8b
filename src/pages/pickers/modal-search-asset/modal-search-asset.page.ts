import { Component, inject } from '@angular/core';
import { AssetFinder } from '../../../components/location-tree/asset-finder';
import { AssetSearch } from '../../../components/location-tree/asset-search';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import type { CodeName } from '../../../providers/records/code-name';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import { QrScannerProvider } from '../../../providers/qr-scanner-provider';
import { CodeNamePick } from '../picks';
import { locationStructure } from './location-structure';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalSearchAssetPage: Opening<{ q?: string | null }, CodeName>;
  }
}

/** Chooses an asset: by its code or name, by a scanned label, or by the location that it stands in. */
@Component({
  selector: 'page-modal-search-asset',
  imports: [SCREEN_PARTS, AssetFinder],
  templateUrl: './modal-search-asset.page.html',
})
export class ModalSearchAssetPage extends AssetSearch {
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly qrscanner = inject(QrScannerProvider);

  readonly structure = locationStructure();

  constructor() {
    super();
    void this.assets.search(pageParams<'ModalSearchAssetPage'>().q ?? '');
  }

  async scanQRcode(): Promise<void> {
    const text = await this.qrscanner.scanText(this.dialogCtrl.text('SCAN_QR_CODE_ASSET'));
    if (text) await this.current.search(this.qrscanner.getAssetCode(text).trim());
  }

  getAsset({ id, code, name }: CodeNamePick): void {
    void this.navigation.closePage<'ModalSearchAssetPage'>(this, { id, code, name });
  }
}
