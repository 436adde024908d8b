import { decodeCode, found, M, need, needWorkflow, page, refuse, type Area } from '../core/api';
import { uploadedPicture } from '../files/pictures';
import type { World } from '../plant/world';
import { tools } from '../tools/data';
import { allEntries, bundleOf, characteristicsOf, findEntry, pictures, recordOf, thumbnail } from './data';

/** The nature of those assets that are locations. */
const LOCATION_NATURE = '5';

interface AssetInput extends Record<string, unknown> {
  asset_code?: string;
  asset_name?: string;
  location_id?: number | string;
}

/** What the form may change; code, position and picture have their own ways. */
const WRITABLE =
  /^(asset_(status|class_id|type_id|cost_center_id|model|serial_number|alternative_code|ff_\d+)|(function|criticality|supplier|manufacturer)_id)$/;

const writable = (body: AssetInput) =>
  Object.fromEntries(Object.entries(body).filter(([member]) => WRITABLE.test(member)));

function checked(world: World, { asset_name, location_id }: AssetInput) {
  if (!asset_name?.trim()) throw refuse(400, 'The asset has no name');
  const location = world.locations.find(({ id }) => id === Number(location_id));
  if (!location) throw refuse(400, 'The asset has no location');
  return { name: asset_name, location_id: location.id };
}

export const register: Area = (api) => {
  const path = `${M}/assets/register`;

  api.get(path, ({ world, query }) => {
    const ofLocations = query['asset_nature'] === LOCATION_NATURE;
    const rows = allEntries(world).filter(({ nature }) => Boolean(nature) === ofLocations);
    return {
      items: page(rows, query, ['code', 'name']).map((entry) => ({
        id: entry.id,
        code: entry.code,
        name: entry.name,
        ...thumbnail(world, entry),
      })),
    };
  });

  // Also for those without the register: requests and work orders lead here.
  api.get(`${path}/:code`, ({ world, params }) => bundleOf(world, findEntry(world, params['code'])));

  api.post<AssetInput>(path, ({ world, user, body }) => {
    needWorkflow(user, 17);
    const code = body.asset_code?.trim();
    if (!code) throw refuse(400, 'The asset has no code');
    if (allEntries(world).some((entry) => entry.code === code)) throw refuse(409, `The code ${code} is taken`);
    const asset = { id: world.newId(), code, ...checked(world, body), parent_id: 0 };
    world.assets.push(asset);
    Object.assign(recordOf(world, asset), writable(body));
    return { id: asset.id };
  });

  api.put<AssetInput>(`${path}/:code`, ({ world, user, params, body }) => {
    need(user, 10, 2);
    const entry = findEntry(world, params['code']);
    const asset = world.assets.find(({ id }) => id === entry.id);
    Object.assign(asset ?? {}, checked(world, body));
    Object.assign(recordOf(world, entry), writable(body));
  });

  api.post<{ name: string; value: string }>(`${path}/:code/characteristic`, ({ world, user, params, body }) => {
    need(user, 10, 2);
    const line = found(
      characteristicsOf(world, findEntry(world, params['code'])).find(({ name }) => name === body.name),
    );
    Object.assign(line, { value: body.value, line_id: world.newId() });
    return { id: line.line_id };
  });
  api.put<{ value: string }>(`${path}/:code/characteristic/:line`, ({ world, user, params, body }) => {
    need(user, 10, 2);
    const lines = characteristicsOf(world, findEntry(world, params['code']));
    found(lines.find(({ line_id }) => line_id === Number(params['line']))).value = body.value;
  });

  api.post(`${path}/:code/picture`, async ({ world, user, params, request }) => {
    const tool = tools(world).find(({ code }) => code === decodeCode(params['code']!));
    if (tool) {
      need(user, 45, 2);
      tool.picture = await uploadedPicture(request);
      return { base64_bn: tool.picture, base64_pic: tool.picture };
    }
    need(user, 10, 2);
    const entry = found(allEntries(world).find(({ code }) => code === decodeCode(params['code']!)));
    for await (const part of request.parts()) {
      if (part.type !== 'file') continue;
      pictures(world).set(entry.id, `data:${part.mimetype};base64,${(await part.toBuffer()).toString('base64')}`);
    }
    const picture = pictures(world).get(entry.id);
    if (!picture) throw refuse(400, 'No file was sent');
    return { base64_bn: picture, base64_pic: picture };
  });

  type Position = Record<'longitude' | 'latitude' | 'altitude', number | null>;
  api.put<Position>(`${path}/:code/geolocation`, ({ world, user, params, body }) => {
    need(user, 10, 2);
    Object.assign(recordOf(world, findEntry(world, params['code'])), {
      asset_longitude: String(body.longitude),
      asset_latitude: String(body.latitude),
      asset_altitude: String(body.altitude ?? 0),
    });
  });
};
