import { A, decodeCode, found, need, page, refuse, type Call, type Area } from '../core/api';
import { drawPicture } from '../files/pictures';
import { sample } from '../plant/world';
import { clock } from '../core/clock';

interface Use {
  used_in_id: number;
  used_in_asset_id: number;
  use_remarks: string | null;
  use_start_time: string;
  use_end_time: string | null;
  use_quantity: number | string | null;
}

const MOULDS = `
F-1001/2#A Getriebegehäuse links, vierfach, mit Schieber und Vakuumanschluss
F-1002 Gearbox cover
F-1003 Pump housing
F-1004 Bearing bracket
F-1005 Heat sink`;

/** The mould on the machine, if any, is the one whose last use has no end. */
const store = sample(({ assets, newId, time }) => {
  const cells = assets.filter(({ code }) => /^DC-\d+$/.test(code));
  const written = MOULDS.trim()
    .split('\n')
    .map((line) => line.split(/ (.*)/) as [string, string]);
  const others = Array.from({ length: 52 }, (_, at): [string, string] => [`F-${1101 + at}`, `Valve cover ${at + 1}`]);
  return [...written, ...others].map(([code, name], at) => {
    const use = (days: number, end: number | null): Use => ({
      used_in_id: newId(),
      used_in_asset_id: cells[(at + days) % cells.length]!.id,
      use_remarks: days % 3 ? null : 'Nach dem Wechsel der Auswerferstifte, Probelauf mit 20 Teilen',
      use_start_time: time(-24 * days),
      use_end_time: end === null ? null : time(-24 * end),
      use_quantity: end === null ? null : (days - end) * 1840,
    });
    const past = Array.from({ length: at === 0 ? 53 : at % 4 }, (_, before) => use(before * 9 + 14, before * 9 + 8));
    return { id: 3001 + at, code, name, uses: at < 3 && at !== 1 ? [use(3, null), ...past] : past };
  });
});

type Mould = ReturnType<typeof store>[number];

/** Who keeps the moulds. */
const RIGHT = 63;

const currentUse = ({ uses }: Mould) => uses.find(({ use_end_time }) => !use_end_time);

const find = ({ world, params }: Call<unknown>): Mould =>
  found(store(world).find(({ code }) => code === decodeCode(params['code'] ?? '')));

function useReply({ world }: Call<unknown>, use: Use) {
  const asset = world.assets.find(({ id }) => id === use.used_in_asset_id);
  return { ...use, to_asset_code: asset?.code ?? '', to_asset_name: asset?.name ?? '' };
}

type Input = Partial<Use> & { action: string };

function read({ world, body }: Call<Input>) {
  const asset = world.assets.find(({ id }) => id === Number(body.used_in_asset_id));
  if (!asset) throw refuse(400, 'There is no such asset.');
  return {
    used_in_asset_id: asset.id,
    use_remarks: body.use_remarks ?? null,
    use_start_time: clock(body.use_start_time),
    use_end_time: body.use_end_time ? clock(body.use_end_time) : null,
    use_quantity: body.use_quantity ?? null,
  };
}

export const moulds: Area = (api) => {
  const path = `${A}/assets/moulds`;

  api.get(path, ({ world, user, query }) => {
    need(user, RIGHT);
    return { items: page(store(world), query, ['code', 'name'], 50).map(({ code, name }) => ({ code, name })) };
  });

  api.get(`${path}/:code`, (call) => {
    const mould = find(call);
    const { id, code, name } = mould;
    const supplier = call.world.suppliers[id % 4]!;
    const use = currentUse(mould);
    return {
      item: {
        asset_id: id,
        asset_code: code,
        asset_name: name,
        asset_model: 'D840-4K',
        asset_serial_number: `${2018 + (id % 6)}-${id * 3}`,
        status: use ? 'RUN In operation' : 'STB Standby',
        location: 'CAST Casting hall cage',
        asset_ff_1: `R${(id % 7) + 1}-0${(id % 4) + 1}`,
        supplier_code: supplier.code,
        supplier_name: supplier.name,
        manufacturer_code: id % 2 ? supplier.code : '',
        manufacturer_name: id % 2 ? supplier.name : '',
        asset_description: '<p>Heat up to <b>180 °C</b> before the first shot.</p>',
        base64: id % 2 ? `data:image/png;base64,${drawPicture(id, 640, 360).toString('base64')}` : '',
        mould_ff_1: '4',
        mould_ff_2: '1.2343 ESU',
      },
      ...(use && { used_in: useReply(call, use) }),
    };
  });

  api.get(`${path}/:code/history`, (call) => ({
    items: page(
      find(call).uses.map((use) => useReply(call, use)),
      call.query,
      ['to_asset_code', 'to_asset_name', 'use_remarks'],
      50,
    ),
  }));

  api.post<Input>(`${path}/:code/used_in`, (call) => {
    need(call.user, RIGHT, 2);
    const mould = find(call);
    if (currentUse(mould)) throw refuse(409, 'The mould is in use already.');
    const use = { used_in_id: call.world.newId(), ...read(call) };
    mould.uses.unshift(use);
    return { id: use.used_in_id };
  });
  api.put<Input>(`${path}/:code/used_in/:id`, (call) => {
    need(call.user, RIGHT, 2);
    const use = currentUse(find(call));
    if (use?.used_in_id !== Number(call.params['id'])) throw refuse(409, 'This use has ended already.');
    const sent = read(call);
    const { action } = call.body;
    if (!['edit', 'end'].includes(action)) throw refuse(400, `Unknown action: ${action}`);
    Object.assign(use, sent, action === 'end' && { use_end_time: sent.use_end_time ?? call.world.time() });
  });
};
