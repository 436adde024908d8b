import type { LabelledRecord } from '../record-label';
import { PagedList, PagedListOptions } from '../paged-list/paged-list';

/** A location as a row of the tree. */
export interface LocationRow {
  id: number;
  code: string;
  name: string;
  /** 0 for the topmost. */
  depth: number;
  hasChildren: boolean;
  /** Whether the rows under it are shown, and whether it is shown itself. */
  open: boolean;
  shown: boolean;
  /** The rows under it are on their way. */
  loading?: boolean;
}

export interface LocationAsset extends LabelledRecord {
  id: number;
  /** A part lies deeper than its machine. */
  depth?: number;
}

export interface LocationTreeOptions<Row extends LocationRow, Asset extends LocationAsset> {
  locations: PagedListOptions<Row>;
  assets: Omit<PagedListOptions<Asset>, 'load'> & {
    load: (location: Row, page: number, text: string) => Promise<Asset[]>;
  };
  /** Opens a closed location, and closes an open one. */
  toggle: (location: Row, all: Row[]) => void | Promise<void>;
}

/**
 * The way to an asset by its location: a tree, and in its place the assets of one location. The two have search
 * texts of their own, and the tree waits unchanged until the user comes back to it. Made as a screen's field.
 */
export class LocationTree<Row extends LocationRow = LocationRow, Asset extends LocationAsset = LocationAsset> {
  readonly locations: PagedList<Row>;
  readonly assets: PagedList<Asset>;
  /** The location whose assets are listed. */
  location?: Row;

  constructor(private readonly options: LocationTreeOptions<Row, Asset>) {
    const { locations, assets } = options;
    this.locations = new PagedList(locations);
    this.assets = new PagedList({
      ...assets,
      load: async (page, text) => (this.location ? assets.load(this.location, page, text) : []),
    });
  }

  /** The list on the screen. */
  get current(): Pick<PagedList<unknown>, 'myInput' | 'search'> {
    return this.location ? this.assets : this.locations;
  }

  async openLocation(location: Row): Promise<void> {
    await this.options.toggle(location, this.locations.rows);
  }

  getAssetStructure(location: Row): Promise<void> {
    this.location = location;
    return this.assets.search('');
  }

  restoreStructure(): void {
    this.location = undefined;
    this.assets.clear();
  }

  /** For a screen that shows something else in its place. */
  clear(): void {
    this.restoreStructure();
    this.locations.clear();
  }
}
