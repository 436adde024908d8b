import type { Area } from '../areas';
import { A, decodeCode, found, M, page } from '../core/api';
import { pictureUrl } from '../files/pictures';
import type { Asset } from '../plant/assets';
import type { Location } from '../plant/locations';

/** The nature of those assets that are locations. */
const LOCATION_NATURE = '5';

const contains = (text: string) => {
  const asked = text.trim().toLowerCase();
  return ({ code, name }: { code: string; name: string }) => `${code} ${name}`.toLowerCase().includes(asked);
};

const picture = ({ id, parent_id }: Pick<Asset, 'id' | 'parent_id'>) =>
  id % 3 || parent_id ? { pic: 0, base64: '' } : { pic: 1, base64: pictureUrl(id) };

export const assets: Area = (api) => {
  api.get(`${M}/assets/register`, ({ world, query }) => {
    const locations = world.locations.map((location) => ({ ...location, parent_id: 1 }));
    const rows = query['asset_nature'] === LOCATION_NATURE ? locations : world.assets;
    return {
      items: page<Pick<Asset, 'id' | 'code' | 'name' | 'parent_id'>>(rows, query, ['code', 'name']).map((asset) => ({
        id: asset.id,
        code: asset.code,
        name: asset.name,
        ...picture(asset),
      })),
    };
  });

  api.get(`${A}/assets/register/:code`, ({ world, params }) => {
    const asset = found(world.assets.find(({ code }) => code === decodeCode(params['code']!)));
    return { item: { asset_id: asset.id, asset_code: asset.code, asset_name: asset.name } };
  });

  // A search also gives what the hits lie in.
  api.get(`${A}/assets/structures/location`, ({ world, query }) => {
    const hits = world.locations.filter(contains(query['q'] ?? ''));
    const holds = (outer: Location, inner: Location) => outer.lft <= inner.lft && outer.rgt >= inner.rgt;
    return { items: world.locations.filter((location) => hits.some((hit) => holds(location, hit))) };
  });

  api.get(`${A}/assets/structures/location/assets/:id`, ({ world, params, query }) => {
    const { id, depth } = found(world.locations.find((location) => location.id === Number(params['id'])));
    return {
      items: world.assets
        .filter((asset) => asset.location_id === id)
        .filter(contains(query['q'] ?? ''))
        .map((asset) => ({
          id: asset.id,
          code: asset.code,
          name: asset.name,
          depth: depth + (asset.parent_id ? 2 : 1),
          ...picture(asset),
        })),
    };
  });

  // The extension hall lies in nobody's scope yet.
  api.get(`${M}/assets/locations`, ({ world, query }) => {
    if (query['type'] === 'stock') return { items: page(world.stocks, query, ['code', 'name']) };
    const rows = world.locations.filter(({ code, depth }) => {
      if (query['type'] === 'entity') return depth <= 1;
      return query['type'] === 'all' || code !== 'WN-EXT';
    });
    return { items: page(rows, query, ['code', 'name']).map(({ id, code, name }) => ({ id, code, name })) };
  });
};
