import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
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
import { DataServiceProvider } from '../../../providers/data-service-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Items } from '../../../providers/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import { QrScannerProvider } from '../../../providers/qr-scanner-provider';
import { CodeNamePick } from '../picks';
import { locationStructure } from './location-structure';

/** Chooses an asset: by its code or name, by a scanned label, or by the location that it stands in. */
@Component({
  selector: 'page-modal-search-asset',
  imports: [
    IonButton,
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
  templateUrl: './modal-search-asset.page.html',
})
export class ModalSearchAssetPage {
  private readonly dataService = inject(DataServiceProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly qrscanner = inject(QrScannerProvider);

  readonly segments = [
    { value: '', label: 'ASSETS' },
    { value: '5', label: 'LOCATIONS' },
    { value: 'structure', label: 'STRUCTURE' },
  ];
  /** The nature of the assets that are searched, "" for all; or "structure". */
  segment_model = '';

  readonly items = new PagedList<LocationAsset>({
    load: (page, text) => this.load(page, text),
    beforeRefresh: () => this.dataService.clearGroup('searchRegister'),
  });
  readonly structure = locationStructure();

  constructor() {
    void this.items.search(pageParams<{ q: string }>().q ?? '');
  }

  /** The search text goes along. */
  changeSegment(segment: string): void {
    const text = this.current.myInput;
    if (segment !== this.segment_model) {
      this.items.clear();
      this.structure.clear();
    }
    this.segment_model = segment;
    void this.current.search(text);
  }

  async scanQRcode(): Promise<void> {
    const text = await this.qrscanner.scanText(this.dialogCtrl.text('SCAN_QR_CODE_ASSET'));
    if (text) await this.current.search(this.qrscanner.getAssetCode(text).trim());
  }

  getAsset({ id, code, name }: CodeNamePick): void {
    void this.navigation.closePage(this, { id, code, name });
  }

  private get current(): Pick<PagedList<unknown>, 'myInput' | 'search'> {
    return this.segment_model === 'structure' ? this.structure.current : this.items;
  }

  private async load(page: number, q: string): Promise<LocationAsset[]> {
    const filters = { q, with_base64: true, asset_nature: this.segment_model };
    return (await this.dataService.browseRegisters<Items<LocationAsset>>(page, filters)).data.items;
  }
}
