import { Directive, inject } from '@angular/core';
import { DataServiceProvider } from '../../providers/server/data-service-provider';
import type { Items } from '../../providers/server/eam-server';
import { PagedList } from '../paged-list/paged-list';
import type { LocationAsset, LocationTree } from './location-tree';

/** What the screens share that find an asset by search or by the location that it stands in. */
@Directive()
export abstract class AssetSearch {
  private readonly dataService = inject(DataServiceProvider);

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
  abstract readonly structure: Pick<LocationTree, 'clear' | 'current'>;
  /** What the rows were searched by; a scanned code can stand in the search bar without a search. */
  private searched = '';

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

  /** The list that the search bar on the screen belongs to. */
  protected get current(): Pick<PagedList<unknown>, 'myInput' | 'search'> {
    return this.segment_model === 'structure' ? this.structure.current : this.assets;
  }

  private async load(page: number, text: string): Promise<LocationAsset[]> {
    if (page === 1) this.searched = text;
    const filters = { q: this.searched, with_base64: true, asset_nature: this.segment_model };
    return (await this.dataService.browseRegisters<Items<LocationAsset>>(page, filters)).data.items;
  }
}
