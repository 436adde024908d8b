import { Component, inject } from '@angular/core';
import { AssetFinder } from '../../../components/location-tree/asset-finder';
import { AssetSearch } from '../../../components/location-tree/asset-search';
import type { LocationAsset } from '../../../components/location-tree/location-tree';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { QrScannerProvider } from '../../../providers/qr-scanner-provider';
import { sameValue } from '../../../providers/same-value';
import type { AssetHandBack } from '../asset';
import { lazyStructure } from './lazy-structure';
import type { Opening } from '../../../providers/navigation/pages';
import { WORKFLOWS } from '../../../providers/records/site-config';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    AssetRegisterListPage: Opening;
  }
}

/** The way into the asset register: by a scanned label, by search, or by the location that an asset stands in. */
@Component({
  selector: 'page-asset-register-list',
  imports: [SCREEN_PARTS, AssetFinder],
  templateUrl: './asset-register-list.page.html',
})
export class AssetRegisterListPage extends AssetSearch {
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly qrscanner = inject(QrScannerProvider);
  readonly wf_17 = inject(AuthProvider).getWorkflow(WORKFLOWS.create_assets);

  readonly structure = lazyStructure();

  constructor() {
    super();
    void this.assets.initializeList();
  }

  ionViewWillEnter(): void {
    const back = this.navigation.takeHandBack<AssetHandBack>(this, 'asset');
    if (!back) return;
    if (back.isNew && this.segment_model !== 'structure') void this.assets.initializeList();
    const { id, name, base64 } = back;
    const now = { name, ...(base64 && { pic: 1, base64 }) };
    this.assets.rows = this.assets.rows.map((row) => (sameValue(row.id, id) ? { ...row, ...now } : row));
  }

  async scanQRcode(): Promise<void> {
    const text = await this.qrscanner.scanText(this.dialogCtrl.text('SCAN_QR_CODE_ASSET'));
    const asset_code = text && this.qrscanner.getAssetCode(text).trim();
    if (!asset_code) return;
    if (this.segment_model !== 'structure') this.assets.myInput = asset_code;
    await this.navigation.push('AssetRegisterPage', { asset_code });
  }

  getAsset(asset: LocationAsset): void {
    void this.navigation.push('AssetRegisterPage', { ...asset });
  }

  createAsset(): void {
    void this.navigation.push('AssetRegisterCreatePage');
  }
}
