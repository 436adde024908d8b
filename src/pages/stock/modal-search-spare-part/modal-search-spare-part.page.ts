import { Component, inject } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import type { SparePartPick } from '../../../components/document/spare-part-chooser';
import { PagedList } from '../../../components/paged-list/paged-list';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { SegmentBar } from '../../../components/segment-bar/segment-bar';
import { DataServiceProvider } from '../../../providers/server/data-service-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { EamServer, Items } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import { SPARE_PARTS } from '../../../providers/records/sp-data-provider';
import type { SparePartListItem } from '../spare-part';
import { SparePartLabel } from '../spare-part-label';
import { SparePartSearch } from '../spare-part-search';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalSearchSparePartPage: Opening<SparePartPickerParams, SparePartPick>;
  }
}

interface SparePartPickerParams {
  /** The user may narrow the list to the parts of this asset. */
  asset_code?: string;
  /** Lists what lies in this stock. */
  stock_code?: string;
  /** The kind of stock document that the part is for. */
  list?: 'receipt' | 'issue' | 'adjustment';
}

/** Chooses a spare part. */
@Component({
  selector: 'page-modal-search-spare-part',
  imports: [SCREEN_PARTS, IonBadge, SegmentBar, SparePartLabel, SparePartSearch],
  templateUrl: './modal-search-spare-part.page.html',
})
export class ModalSearchSparePartPage {
  private readonly server = inject(EamServer);
  private readonly dataService = inject(DataServiceProvider);
  private readonly navigation = inject(Navigation);
  private readonly params = pageParams<'ModalSearchSparePartPage'>();

  readonly asset_code = this.params.asset_code || '';
  readonly stock_code = this.params.stock_code || '';
  readonly list = this.params.list || '';
  readonly title = this.stock_code
    ? `${inject(DialogProvider).text('STOCK')}: ${this.stock_code}`
    : 'SELECT_A_SPARE_PART';

  readonly segments = [
    { value: 'all', label: 'ALL' },
    { value: 'bom', label: 'BOM' },
  ];
  segment_model = 'all';
  /** What comes in or is counted may be out of stock. */
  qty_over_0: 0 | 1 = this.list === 'receipt' || this.list === 'adjustment' ? 0 : 1;

  private isRefreshing = false;

  readonly spare_parts = new PagedList<SparePartListItem>({
    load: (page, q) => this.load(page, q),
    refreshesOffline: true,
    beforeRefresh: () => {
      this.isRefreshing = true;
      return this.dataService.clearGroup('searchSpareParts');
    },
  });

  constructor() {
    void this.spare_parts.initializeList();
  }

  getSp({ id, code, name, specification, bin, quantity, unit }: SparePartListItem): void {
    const pick = { id, code, name, specification, storage_bin: bin, current_quantity: quantity, unit };
    void this.navigation.closePage<'ModalSearchSparePartPage'>(this, pick as SparePartPick);
  }

  private async load(page: number, q: string): Promise<SparePartListItem[]> {
    const { list, qty_over_0, isRefreshing } = this;
    this.isRefreshing = false;
    const asset_code = this.segment_model === 'bom' ? this.asset_code : '';
    const stock_code = this.stock_code.replaceAll('#', '_----_');
    if (isRefreshing) {
      // Only now with the pictures: a pick has to be quick.
      const filters = { q, with_base64: true, asset_code, stock_code, list, qty_over_0 };
      return (await this.dataService.browseSpareParts<Items<SparePartListItem>>(page, filters)).data.items;
    }
    const query = { page, q, asset_code: asset_code.replaceAll('/', '__--__'), stock_code, qty_over_0, list };
    const { data } = await this.server.get<Items<SparePartListItem>>(SPARE_PARTS, { query, timeout: 10_000 });
    return data.items;
  }
}
