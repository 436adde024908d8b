import { A, found, M, page, type Area } from '../core/api';
import type { Location } from '../plant/locations';
import { findEntry, thumbnail } from './data';
import { details } from './details';
import { moulds } from './moulds';
import { movements } from './movements';
import { parameters } from './parameters';
import { classGroups, costCenters, criticalities, functions, statuses, types } from './reference';
import { register } from './register';
import { tables } from './tables';

const contains = (text: string) => {
  const asked = text.trim().toLowerCase();
  return ({ code, name }: { code: string; name: string }) => `${code} ${name}`.toLowerCase().includes(asked);
};

const holds = (outer: Location, inner: Location) => outer.lft <= inner.lft && outer.rgt >= inner.rgt;

export const assets: Area = (api, server) => {
  for (const part of [register, parameters, movements, details, tables, moulds]) part(api, server);

  api.get(`${A}/assets/register/:code`, ({ world, params }) => {
    const asset = findEntry(world, params['code']);
    return { item: { asset_id: asset.id, asset_code: asset.code, asset_name: asset.name } };
  });

  // A search also gives what the hits lie in.
  api.get(`${A}/assets/structures/location`, ({ world, query }) => {
    const hits = world.locations.filter(contains(query['q'] ?? ''));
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
          ...thumbnail(world, asset),
        })),
    };
  });

  // At first the topmost locations with those right under them, then a branch at a time.
  api.get(`${A}/assets/structure_lazy/:id`, ({ world, params, query }) => {
    const parent = Number(params['id']);
    const hits = world.locations.filter(contains(query['q'] ?? ''));
    return {
      items: world.locations
        .filter(({ depth, parent_id }) => (parent ? parent_id === parent : depth < 2))
        .filter((location) => hits.some((hit) => holds(location, hit)))
        .map(({ id, code, name, depth, lft, rgt }) => ({
          id,
          code,
          name,
          level: depth + 1,
          lft,
          rgt,
          has_children: rgt - lft > 1 ? 1 : 0,
          class: `depth_${depth + 1}`,
        })),
    };
  });
  api.get(`${A}/assets/structure_lazy/:id/assets`, ({ world, params, query }) => ({
    items: page(
      world.assets.filter(({ location_id }) => location_id === Number(params['id'])),
      query,
      ['code', 'name'],
      100,
    ).map((asset) => ({ id: asset.id, code: asset.code, name: asset.name, ...thumbnail(world, asset) })),
    pageIndex: Number(query['p'] ?? 1),
  }));

  for (const [path, list] of Object.entries({ asset_status: statuses, criticalities, functions })) {
    api.get(`${M}/admin/${path}`, ({ query }) => ({ items: page(list, query, ['code', 'name']) }));
  }
  api.get(`${M}/admin/cost_centers`, ({ world, query }) => ({
    items: page(costCenters(world), query, ['code', 'name']),
  }));
  api.get(`${A}/admin/asset_classes`, () => ({ items: classGroups }));
  api.get(`${A}/admin/asset_types`, ({ query }) => ({
    items: types.filter(({ class_id }) => class_id === Number(query['class_id'])),
  }));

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
