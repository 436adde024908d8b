import { oldHands } from '../plant/people';
import { documents } from '../engineering/data';
import { attachments } from '../files/data';
import { drawPicture, pictureUrl } from '../files/pictures';
import { decodeCode, found } from '../core/api';
import type { Asset } from '../plant/assets';
import { sample, type World } from '../plant/world';
import { maintenanceRequests, newest } from '../requests/data';
import { workOrders } from '../work-orders/data';
import { SITE_RULES } from '../work-orders/register';
import { openLinks } from '../work-orders/selection';
import { classLabel, costCenters, criticalities, functions, kindOf, labelOf, statuses, types } from './reference';

/** An entry of the register: a machine, or one of the locations. */
export type Entry = Asset & { nature?: number };

export const allEntries = ({ assets, locations }: World): Entry[] => [
  ...assets,
  ...locations.map(({ id, code, name, parent_id }) => ({
    id,
    code,
    name,
    location_id: parent_id || id,
    parent_id: 0,
    nature: 5,
  })),
];

export const findEntry = (world: World, code: string | undefined): Entry =>
  found(allEntries(world).find((entry) => entry.code === decodeCode(code ?? '')));

/** What the register holds of each asset beyond its code, name and place; made when it is first asked for. */
const records = sample(() => new Map<number, Record<string, unknown>>());

export const LIFE_CYCLE = {
  asset_acquisition_date: '2016-03-14',
  asset_manufacture_date: '2016-01-20',
  asset_installation_date: '2016-05-02',
  asset_service_start_date: '2016-06-01',
  asset_warranty_date: '0000-00-00',
};

export function recordOf(world: World, { id, code, nature = 0 }: Entry): Record<string, unknown> {
  const known = records(world).get(id);
  if (known) return known;
  const [latitude, longitude, altitude] = [...(SITE_RULES[code]?.position ?? [0, 0]), 0];
  const record = {
    asset_nature: nature,
    asset_status: statuses[code === 'FL-602' ? 2 : 0]!.id,
    ...(nature ? {} : kindOf(code)),
    criticality_id: criticalities[id % criticalities.length]!.id,
    asset_cost_center_id: costCenters(world)[id % 22]!.id,
    asset_serial_number: nature ? '' : `${2016 + (id % 8)}-${id * 37}`,
    asset_alternative_code: id % 4 ? '' : `INV ${id * 3}`,
    asset_description: nature ? '' : '<p>Keys and <b>padlocks</b> hang in the shift leader’s office.</p>',
    asset_latitude: String(latitude),
    asset_longitude: String(longitude),
    asset_altitude: String(altitude),
    ...LIFE_CYCLE,
    asset_ff_1: nature ? '' : String(5 + (id % 9) * 5.5),
    asset_ff_2: nature ? '' : '2016',
  };
  records(world).set(id, record);
  return record;
}

/** Pictures that users have taken, by asset. */
export const pictures = sample(() => new Map<number, string>());

const hasPicture = ({ id, parent_id }: Pick<Asset, 'id' | 'parent_id'>) => id % 3 === 0 && !parent_id;

export const thumbnail = (world: World, entry: Pick<Asset, 'id' | 'parent_id'>) => {
  const base64 = pictures(world).get(entry.id) ?? (hasPicture(entry) ? pictureUrl(entry.id) : '');
  return { pic: base64 ? 1 : 0, base64 };
};

const banner = (world: World, entry: Entry) =>
  pictures(world).get(entry.id) ??
  (hasPicture(entry) ? `data:image/png;base64,${drawPicture(entry.id, 640, 360).toString('base64')}` : '');

/** The whole record, as the app reads it. */
function itemOf(world: World, entry: Entry) {
  const record = recordOf(world, entry);
  const rules = SITE_RULES[entry.code] ?? {};
  const supplier = world.suppliers.find(({ id }) => id === Number(record['supplier_id']));
  const manufacturer = world.suppliers.find(({ id }) => id === Number(record['manufacturer_id']));
  const supervisors = oldHands(world.people).filter(({ role }) => role === 1);
  const responsible = /^VA-/.test(entry.code) ? undefined : supervisors[entry.location_id % supervisors.length];
  return {
    ...record,
    asset_id: entry.id,
    asset_code: entry.code,
    asset_name: entry.name,
    location_id: entry.location_id,
    location: labelOf(world.locations, entry.location_id),
    status: labelOf(statuses, record['asset_status']),
    class: classLabel(record['asset_class_id']),
    type: types.find(({ asset_type_id }) => asset_type_id === Number(record['asset_type_id']))?.type ?? '',
    function: labelOf(functions, record['function_id']),
    criticality: labelOf(criticalities, record['criticality_id']),
    cost_center: labelOf(costCenters(world), record['asset_cost_center_id']),
    supplier_code: supplier?.code ?? '',
    supplier_name: supplier?.name ?? '',
    manufacturer_code: manufacturer?.code ?? '',
    manufacturer_name: manufacturer?.name ?? '',
    ...(responsible && {
      employee_code: responsible.code,
      employee_name: responsible.name,
      employee_phone: responsible.phone,
    }),
    asset_safety_instruction: rules.safety ?? '',
    asset_forbidden_action: rules.forbidden ?? '',
    base64: banner(world, entry),
  };
}

interface Characteristic {
  name: string;
  value: string;
  unit: string;
  line_id: number | null;
}

const CHARACTERISTICS: [name: string, value: string, unit: string][] = [
  ['Weight', '4200', 'kg'],
  ['Connection', '400 V / 63 A', ''],
  ['Schalldruckpegel am Bedienplatz nach DIN EN ISO 11202', '', 'dB(A)'],
];

const lines = sample(() => new Map<number, Characteristic[]>());

export function characteristicsOf(world: World, { id, nature }: Entry): Characteristic[] {
  if (nature) return [];
  const known = lines(world).get(id);
  if (known) return known;
  const made = CHARACTERISTICS.map(([name, value, unit]) => ({
    name,
    value,
    unit,
    line_id: value ? world.newId() : null,
  }));
  lines(world).set(id, made);
  return made;
}

/** Fitted parts: the numbers of the spare parts, with a remark for some. */
const PARTS: [start: RegExp, parts: [id: number, remark?: string][]][] = [
  [/^(TP|DC)-/, [[1, 'Left and right cylinder'], [2], [4, 'Change with the oil'], [9]]],
  [/^(CO|PU|MC|TU)-/, [[5, 'Drive side'], [6], [7]]],
  [/^SF-/, [[12], [8]]],
];

export const CALIBRATED = /^(CM|LT|XR|CO)-/;

export function bundleOf(world: World, entry: Entry) {
  const orders = workOrders(world).filter(({ asset }) => asset.id === entry.id);
  const plans = new Map(orders.filter(({ mp_code }) => mp_code).map((order) => [order.mp_code, order]));
  const parts = PARTS.find(([start]) => start.test(entry.code))?.[1] ?? [];
  return {
    item: itemOf(world, entry),
    characteristics: characteristicsOf(world, entry),
    parameters: world.parameters
      .filter(({ asset_id }) => asset_id === entry.id)
      .map(({ code, name }) => ({ code, name })),
    bom: parts.map(([id, bom_remark = '']) => {
      const { code, name, specification } = world.spareParts.find((part) => part.id === id)!;
      return { code, name, specification, bom_remark };
    }),
    documents: documents(world)
      .filter(({ asset }) => asset.id === entry.id)
      .map(({ code, name, ext }) => ({ code, name, ext })),
    attachments: attachments(world)
      .filter(({ page, target }) => page === 'asset' && target === entry.id)
      .map(({ id, name, ext }) => ({ id, name, ext })),
    calibrations: CALIBRATED.test(entry.code) ? 1 : 0,
    requests: maintenanceRequests(world)
      .filter(({ asset }) => asset.id === entry.id)
      .sort(newest)
      .map(({ mr_id, mr_name, mr_status, mr_failure_time }) => ({
        id: mr_id,
        name: mr_name,
        status: mr_status,
        time: mr_failure_time,
      })),
    mps: [...plans].map(([code, { wo_name, wo_schedule_time }]) => ({ code, name: wo_name, time: wo_schedule_time })),
    wos: openLinks(orders),
  };
}
