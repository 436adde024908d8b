import { Component, inject } from '@angular/core';
import { PagedList } from '../../../components/paged-list/paged-list';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { DataServiceProvider } from '../../../providers/server/data-service-provider';
import type { Items } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { OpenPage } from '../../../providers/navigation/open-page';
import type { SparePartListItem } from '../spare-part';
import { SparePartLabel } from '../spare-part-label';
import { SparePartSearch } from '../spare-part-search';
import type { Opening } from '../../../providers/navigation/pages';
import { isOffline } from '../../../providers/server/request-failure';
import { RIGHTS } from '../../../providers/records/site-config';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    StockSparePartsListPage: Opening;
  }
}

class SparePartList extends PagedList<SparePartListItem> {
  /** A blank more at the end of the text searches for nothing new. */
  override async search(text: string): Promise<void> {
    const asked = text.trim();
    if (!asked || asked !== this.myInput.trim()) await super.search(text);
  }
}

/** The register of spare parts. */
@Component({
  selector: 'page-stock-spare-parts-list',
  imports: [SCREEN_PARTS, SparePartLabel, SparePartSearch],
  templateUrl: './stock-spare-parts-list.page.html',
})
export class StockSparePartsListPage {
  private readonly dataService = inject(DataServiceProvider);
  private readonly navigation = inject(Navigation);
  private readonly page = inject(OpenPage);
  readonly ur_14 = inject(AuthProvider).getUserRight(RIGHTS.spare_parts);

  qty_over_0: 0 | 1 = 0;
  /** The next first page answers a scan. */
  private justScanned = false;

  readonly spare_parts = new SparePartList({
    load: (page, q) => this.load(page, q),
    refreshesOffline: true,
    beforeRefresh: () => this.dataService.clearGroup('searchSpareParts'),
  });

  constructor() {
    void this.spare_parts.initializeList();
  }

  /** Opens the part with this very code at once. */
  async findScanned(code: string): Promise<void> {
    this.spare_parts.myInput = code;
    this.justScanned = true;
    await this.spare_parts.initializeList();
  }

  openSp(part: SparePartListItem): void {
    void this.navigation.push('StockSparePartsPage', part);
  }

  createSp(): void {
    void this.navigation.push('StockSparePartsCreatePage');
  }

  private async load(page: number, q: string): Promise<SparePartListItem[]> {
    const filters = { q, with_base64: true, qty_over_0: this.qty_over_0 };
    try {
      const { data } = await this.dataService.browseSpareParts<Items<SparePartListItem>>(page, filters);
      if (page === 1 && q === this.spare_parts.myInput) this.openScanned(q, data.items[0]);
      return data.items;
    } catch (failure) {
      // Without network the scan still waits for its answer.
      if (!isOffline(failure)) this.justScanned = false;
      throw failure;
    }
  }

  /** Not when the user has gone on to another screen. */
  private openScanned(code: string, first?: SparePartListItem): void {
    const isFound = this.justScanned && first?.code === code && this.navigation.top === this.page;
    this.justScanned = false;
    if (isFound) void this.navigation.push('StockSparePartsPage', { sp_code: code });
  }
}
