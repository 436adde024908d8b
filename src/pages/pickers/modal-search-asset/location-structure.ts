import { inject } from '@angular/core';
import { LocationAsset, LocationRow, LocationTree } from '../../../components/location-tree/location-tree';
import { DataServiceProvider } from '../../../providers/server/data-service-provider';
import { API, EamServer, Items } from '../../../providers/server/eam-server';
import { RequestFailure } from '../../../providers/server/request-failure';

/** A location as the server gives it: all that lie in it have bounds within its own. */
interface LocationSetNode {
  id: number;
  code: string;
  name: string;
  depth: number;
  lft: number;
  rgt: number;
  parent_id: number;
}

type Location = LocationSetNode & LocationRow;

/** The location tree that comes as a whole. Made as a screen's field. */
export function locationStructure(): LocationTree<Location> {
  const server = inject(EamServer);
  const dataService = inject(DataServiceProvider);

  const structure: LocationTree<Location> = new LocationTree<Location>({
    locations: {
      load: async (_, q) => {
        const { data } = await supported(dataService.loadStructure<Items<LocationSetNode>>({ q }));
        return data.items.map(asRow);
      },
      onePage: true,
      pageSize: 0,
      refreshesOffline: true,
      beforeRefresh: () => dataService.clearGroup('loadStructure'),
    },
    assets: {
      load: async ({ id }, _, q) => {
        const path = `${API}/assets/structures/location/assets/${id}`;
        const { data } = await supported(server.get<Items<LocationAsset>>(path, { query: { q }, timeout: 10_000 }));
        return data.items;
      },
      onePage: true,
      pageSize: 0,
      refreshesOffline: true,
      // Pulled down, they give way to the whole tree.
      beforeRefresh: async () => {
        structure.restoreStructure();
        await structure.locations.refreshList();
      },
    },
    toggle,
  });
  return structure;
}

function asRow(node: LocationSetNode): Location {
  return { ...node, hasChildren: node.rgt - node.lft > 1, shown: node.depth <= 2, open: node.depth <= 1 };
}

/** Opening shows the next level only; closing also closes all below. */
function toggle(location: Location, all: Location[]): void {
  location.open = !location.open;
  for (const row of all) {
    if (location.open && row.parent_id === location.id) row.shown = true;
    if (!location.open && row.lft > location.lft && row.rgt < location.rgt) row.shown = row.open = false;
  }
}

/** Older servers don't know the structure, and say so in many ways. */
async function supported<Reply>(request: Promise<Reply>): Promise<Reply> {
  return request.catch((failure: unknown) => {
    const isMissing = failure instanceof RequestFailure && failure.status >= 300 && failure.status !== 401;
    throw isMissing ? new RequestFailure({ status: 501 }) : failure;
  });
}
