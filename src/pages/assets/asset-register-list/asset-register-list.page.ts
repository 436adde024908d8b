import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { TranslatePipe } from '@ngx-translate/core';
import type { LocationAsset } from '../../../components/location-tree/location-tree';
import { LocationTreeComponent } from '../../../components/location-tree/location-tree.component';
import { PageHeader } from '../../../components/page-header/page-header';
import { ListRow } from '../../../components/paged-list/list-row';
import { PagedList } from '../../../components/paged-list/paged-list';
import { PagedListComponent } from '../../../components/paged-list/paged-list.component';
import { RecordLabel } from '../../../components/record-label';
import { SegmentBar } from '../../../components/segment-bar/segment-bar';
import { AuthProvider } from '../../../providers/auth-provider';
import { DataServiceProvider } from '../../../providers/data-service-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Items } from '../../../providers/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { QrScannerProvider } from '../../../providers/qr-scanner-provider';
import { sameValue } from '../../../providers/same-value';
import type { AssetHandBack } from '../asset';
import { lazyStructure } from './lazy-structure';

/** The way into the asset register: by a scanned label, by search, or by the location that an asset stands in. */
@Component({
  selector: 'page-asset-register-list',
  imports: [
    IonButton,
    IonFooter,
    IonIcon,
    IonItem,
    ListRow,
    LocationTreeComponent,
    PagedListComponent,
    PageHeader,
    RecordLabel,
    SegmentBar,
    TranslatePipe,
  ],
  changeDetection: ChangeDetectionStrategy.Eager,
  templateUrl: './asset-register-list.page.html',
})
export class AssetRegisterListPage {
  private readonly dataService = inject(DataServiceProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly qrscanner = inject(QrScannerProvider);
  readonly wf_17 = inject(AuthProvider).getWorkflow(17);

  readonly segments = [
    { value: '', label: 'ASSETS' },
    { value: '5', label: 'LOCATIONS' },
    { value: 'structure', label: 'STRUCTURE' },
  ];
  /** The nature of the assets that are searched, "" for all; or "structure". */
  segment_model = '';

  readonly assets = new PagedList<LocationAsset>({
    load: (page, text) => this.load(page, text),
    beforeRefresh: () => this.dataService.clearGroup('searchRegister'),
  });
  readonly structure = lazyStructure();
  /** What the rows were searched by; a scanned code stands in the search bar without a search. */
  private searched = '';

  constructor() {
    void this.assets.initializeList();
  }

  ionViewWillEnter(): void {
    const back = this.navigation.takeHandBack<AssetHandBack>(this, 'asset');
    if (!back) return;
    if (back.isNew && this.segment_model !== 'structure') void this.assets.initializeList();
    const { id, name } = back;
    this.assets.rows = this.assets.rows.map((row) => (sameValue(row.id, id) ? { ...row, name } : row));
  }

  /** The search text goes along. */
  changeSegment(segment: string): void {
    const text = this.current.myInput;
    if (segment !== this.segment_model) {
      this.assets.clear();
      this.structure.clear();
    }
    this.segment_model = segment;
    void this.current.search(text);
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

  private get current(): Pick<PagedList<unknown>, 'myInput' | 'search'> {
    return this.segment_model === 'structure' ? this.structure.current : this.assets;
  }

  private async load(page: number, text: string): Promise<LocationAsset[]> {
    if (page === 1) this.searched = text;
    const filters = { q: this.searched, with_base64: true, asset_nature: this.segment_model };
    return (await this.dataService.browseRegisters<Items<LocationAsset>>(page, filters)).data.items;
  }
}
