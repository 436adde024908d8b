import { inject } from '@angular/core';
import { LocationAsset, LocationRow, LocationTree } from '../../../components/location-tree/location-tree';
import { DataServiceProvider } from '../../../providers/server/data-service-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { API, EamServer, Items } from '../../../providers/server/eam-server';
import { isOffline } from '../../../providers/server/request-failure';

/** A location as the server gives it: all that lie in it have bounds within its own. */
interface LocationNode {
  id: number;
  code: string;
  name: string;
  /** 1 for the topmost. */
  level: number;
  lft: number;
  rgt: number;
  has_children: number;
}

type Location = LocationNode & LocationRow & { loaded: boolean };

/** The location tree that comes a branch at a time. Made as a screen's field. */
export function lazyStructure(): LocationTree<Location> {
  const server = inject(EamServer);
  const dataService = inject(DataServiceProvider);
  const dialogCtrl = inject(DialogProvider);

  const browse = async (id: number, level: number, q: string) => {
    const { data } = await dataService.browseStructure<Items<LocationNode>>(id, level, q);
    return data.items.map(asRow);
  };

  const structure: LocationTree<Location> = new LocationTree<Location>({
    locations: {
      load: (_, q) => browse(0, 0, q),
      onePage: true,
      pageSize: 0,
      refreshesOffline: true,
      beforeRefresh: () => dataService.clearGroup('lazyStructure'),
    },
    assets: {
      load: async ({ id }, p, q) => {
        const path = `${API}/assets/structure_lazy/${id}/assets`;
        const query = { with_base64: '', q, p };
        return (await server.get<Items<LocationAsset>>(path, { query, timeout: 10_000 })).data.items;
      },
      pageSize: 100,
      refreshesOffline: true,
    },
    toggle: async (location, all) => {
      if (location.loading) return;
      if (location.loaded) {
        location.open = !location.open;
        for (const row of all) if (row.lft > location.lft && row.rgt < location.rgt) row.shown = location.open;
        return;
      }
      location.loading = true;
      try {
        const rows = await browse(location.id, location.level, structure.locations.myInput);
        location.open = location.loaded = true;
        location.hasChildren = rows.length > 0;
        // Other branches may have come in above it, and the user may have closed the one that it lies in.
        for (const row of rows) row.shown = location.shown;
        // A new list: the one on the screen sees by it that its rows have moved.
        structure.locations.rows = structure.locations.rows.flatMap((row) => (row === location ? [row, ...rows] : row));
      } catch (failure) {
        if (isOffline(failure)) void dialogCtrl.presentToast('NO_NETWORK');
        else dialogCtrl.handle_error(failure);
      } finally {
        location.loading = false;
      }
    },
  });
  return structure;
}

/** The topmost come with the rows under them. */
function asRow(node: LocationNode): Location {
  const isTop = node.level === 1;
  return {
    ...node,
    depth: node.level - 1,
    hasChildren: Number(node.has_children) === 1,
    open: isTop,
    loaded: isTop,
    shown: true,
  };
}
