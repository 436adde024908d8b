import { A, found, M, need, page, refuse, type Area } from '../core/api';
import { sample, type World } from '../plant/world';
import { workOrders } from '../work-orders/data';
import type { WorkOrder } from '../work-orders/record';
import { CALIBRATED, findEntry, LIFE_CYCLE, recordOf, type Entry } from './data';
import { classLabel, types } from './reference';

const closedOrders = (world: World) =>
  workOrders(world)
    .filter(({ wo_status }) => wo_status > 7)
    .sort((one, other) => other.wo_finish_time.localeCompare(one.wo_finish_time));

/** The steps from a failure to what helped, by the keys of the request and the members of a work order. */
const STEPS = [
  ['f_mode', 'fm'],
  ['f_mec', 'fmec'],
  ['f_cause', 'fc'],
  ['sol', 'ma'],
] as const;

/** The asset and, where asked for, all others of its model, class or type. */
function related(world: World, entry: Entry, query: Record<string, string>) {
  const { model, class: asset_class, type } = query;
  return ({ asset }: WorkOrder) => {
    const record = recordOf(world, asset);
    const kind = types.find(({ asset_type_id }) => asset_type_id === record['asset_type_id'])?.type;
    return (
      asset.id === entry.id ||
      (!!model && record['asset_model'] === model) ||
      (!!asset_class && classLabel(record['asset_class_id']).split(' ')[0] === asset_class) ||
      (!!type && kind?.split(' ')[0] === type)
    );
  };
}

const calibrations = sample(({ day }) => (entry: Entry) => ({
  item: {
    calibration_period: 12,
    calibration_preparation: 14,
    calibration_next_date: day(20 + (entry.id % 60)),
    calibration_status: '1',
    supplier: 'S004 Nordlicht Elektrotechnik',
    calibration_ff_1: '20 ± 1',
    calibration_ff_2: 'DAkkS D-K-15019-01-00',
  },
  calibrations: [
    { id: 311, result: 0, remarks: 'Stopped: the room was too warm', date: day(-330) },
    { id: 298, result: 2, remarks: '', date: day(-345) },
    {
      id: 241,
      result: 1,
      remarks: 'Abweichung 0,3 % über der Toleranz, Sensor getauscht',
      date: day(-710),
    },
    { id: 187, result: 2, remarks: 'Adjusted', date: '' },
  ],
}));

/** What the screens behind an asset's page show of its past and its dates. */
export const details: Area = (api) => {
  api.get(`${M}/assets/register/:code/history`, ({ world, params, query }) => {
    const { id } = findEntry(world, params['code']);
    const orders = closedOrders(world).filter(
      ({ asset, type }) => asset.id === id && type.family === query['type_type'],
    );
    const rows = orders.map(({ wo_id, wo_name, wo_finish_time }) => ({
      id: wo_id,
      name: wo_name,
      time: wo_finish_time,
    }));
    return { items: page(rows, query, ['id', 'name']) };
  });

  api.get(`${M}/assets/register/:code/fault_tree`, ({ world, params, query }) => {
    const orders = closedOrders(world)
      .filter(related(world, findEntry(world, params['code']), query))
      .filter((order) => STEPS.every(([key, member]) => !query[key] || order[`${member}_code`] === query[key]));
    const step = STEPS.find(([key]) => !query[key])?.[1];
    if (!step) {
      return {
        items: orders.map(({ wo_id, wo_name, asset, wo_finish_time }) => ({
          id: wo_id,
          name: wo_name,
          asset_code: asset.code,
          asset_name: asset.name,
          time: wo_finish_time,
        })),
      };
    }
    const codes = new Map(orders.map((order) => [order[`${step}_code`], order[`${step}_name`]]));
    return {
      items: [...codes]
        .filter(([code]) => code)
        .map(([code, name]) => ({ code, name, nb: orders.filter((order) => order[`${step}_code`] === code).length })),
    };
  });

  api.get(`${M}/assets/register/:code/calibrations`, ({ world, user, params }) => {
    need(user, 26);
    const entry = findEntry(world, params['code']);
    if (CALIBRATED.test(entry.code)) return calibrations(world)(entry);
    return { item: { calibration_status: '0' }, calibrations: [] };
  });

  api.patch<{ field: string; value: string }>(`${A}/assets/register/:code`, ({ world, user, params, body }) => {
    need(user, 10, 2);
    found(body.field in LIFE_CYCLE || undefined);
    if (!/^\d{4}-\d\d-\d\d$/.test(body.value)) throw refuse(400, `${body.value} is no date.`);
    recordOf(world, findEntry(world, params['code']))[body.field] = body.value;
  });
};
