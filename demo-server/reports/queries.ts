import dayjs from 'dayjs';
import { NO_TIME, type World } from '../plant/world';
import type { WorkOrder } from '../work-orders/record';

export interface Range {
  start_date: string;
  end_date: string;
}

type Cell = string | number | null;

interface Result {
  /** Null when the site's own SQL has failed. */
  data: Record<string, Cell>[] | Cell[][] | null;
  theader: string[];
}

/** What the user has tapped: a point's x value, or a cell with its row and column. */
interface Tap {
  xkey: string;
  row: string;
  col: string;
}

export interface Query {
  query_name: string;
  query_type: string;
  query_remark?: string | null;
  query_objective?: number | null;
  query_nb_right_y?: string;
  query_unit?: string;
  query_unit2?: string;
  run: (orders: WorkOrder[], range: Range, world: World) => Result;
  /** The orders behind a tap; without it the query offers no details. */
  holds?: (order: WorkOrder, tap: Tap) => boolean;
}

type Dimension = (order: WorkOrder) => string;

export const dayOf = ({ wo_schedule_time, wo_creation_time }: WorkOrder): string =>
  (wo_schedule_time === NO_TIME ? wo_creation_time : wo_schedule_time).slice(0, 10);
const weekOf: Dimension = (order) => dayjs(dayOf(order)).startOf('week').format('YYYY-MM-DD');
const FAMILIES: Record<string, string> = { CORR: 'Corrective', PREV: 'Preventive', IMP: 'Improvement' };
const family: Dimension = ({ type }) => FAMILIES[type.family]!;
const trade: Dimension = ({ speciality }) => speciality.name;
const state: Dimension = ({ wo_status }) => (wo_status < 6 ? 'Open' : 'Done');
const priority: Dimension = ({ priority: { name } }) => name;
const kind: Dimension = ({ type }) => type.name;

const groups = (orders: WorkOrder[], by: Dimension) => {
  const found = new Map<string, WorkOrder[]>();
  for (const order of orders) found.set(by(order), [...(found.get(by(order)) ?? []), order]);
  return [...found].sort(([a], [b]) => a.localeCompare(b));
};

/** Counts orders by x value and series; a series without orders at an x value has no point there. */
const counts = (x: Dimension, series: Dimension): Pick<Query, 'run' | 'holds'> => ({
  run: (orders) => {
    const names = groups(orders, series).map(([name]) => name);
    return {
      data: groups(orders, x).map(([xkey, group]) => ({
        xkey,
        ...Object.fromEntries(
          names.map((name) => [name, group.filter((order) => series(order) === name).length || null]),
        ),
      })),
      theader: ['xkey', ...names],
    };
  },
  holds: (order, { xkey }) => x(order) === xkey,
});

const shares = (by: Dimension): Pick<Query, 'run' | 'holds'> => ({
  run: (orders) => ({
    data: groups(orders, by).map(([label, group]) => ({ label, value: group.length })),
    theader: ['label', 'value'],
  }),
  holds: (order, { xkey }) => by(order) === xkey,
});

const assetTable: Pick<Query, 'run' | 'holds'> = {
  run: (orders) => {
    const theader = ['Asset', 'Name', ...Object.values(FAMILIES), 'Last feedback'];
    const rows = groups(orders, ({ asset }) => asset.code).map(([code, group]) => [
      code,
      group[0]!.asset.name,
      ...Object.values(FAMILIES).map((name) => group.filter((order) => family(order) === name).length),
      null,
    ]);
    return { data: rows, theader };
  },
  holds: (order, { row, col }) =>
    order.asset.code === row && (!Object.values(FAMILIES).includes(col) || family(order) === col),
};

const wave = (at: number, height: number) => Math.round(height * (1 + 0.1 * Math.sin(at / 40)) * 10) / 10;
const READINGS = 5000;
const readingTime = ({ end_date }: Range, at: number) =>
  dayjs(`${end_date} 06:00`)
    .subtract((READINGS - at) * 10, 'minute')
    .format('YYYY-MM-DD HH:mm');

const readingTable: Query['run'] = (_, range) => ({
  data: Array.from({ length: READINGS }, (__, at) => [
    readingTime(range, at),
    `CO-50${(at % 3) + 1}`,
    wave(at, 7),
    wave(at, 82),
    at % 97 ? wave(at, 55) : null,
  ]),
  theader: ['Time', 'Compressor', 'Pressure (bar)', 'Oil (°C)', 'Power (kW)'],
});

const readingLine: Query['run'] = (_, range) => ({
  data: Array.from({ length: READINGS }, (__, at) => ({
    xkey: readingTime(range, at),
    Pressure: wave(at, 7),
    Oil: wave(at, 82),
  })),
  theader: ['xkey', 'Pressure', 'Oil'],
});

/** By year: the older first, though the site's query names the target before them. */
const energy: Query['run'] = () => ({
  data: ['Melt shop', 'Casting hall', 'Machining', 'Utilities'].map((xkey, at) => ({
    xkey,
    Target: 40 - at * 6,
    2026: 44 - at * 8,
    2025: 47 - at * 7,
  })),
  theader: ['xkey', 'Target', '2025', '2026'],
});

const availability: Query['run'] = (orders) => ({
  data: groups(orders, weekOf).map(([xkey], at) => ({
    xkey,
    Downtime: 90 + ((at * 53) % 140),
    Availability: 97 - ((at * 53) % 140) / 20,
  })),
  theader: ['xkey', 'Downtime', 'Availability'],
});

const nothing =
  (...theader: string[]): Query['run'] =>
  () => ({ data: [], theader });

export const REPORTS: { name: string; days: number; queries: Query[] }[] = [
  {
    name: 'Maintenance overview',
    days: 45,
    queries: [
      { query_name: 'Work orders by priority', query_type: 'pie', ...shares(priority) },
      { query_name: 'Work orders by type', query_type: 'donut', ...shares(kind) },
      {
        query_name: 'Work orders by trade',
        query_type: 'bar',
        query_remark: 'The line is what one shift can finish in the time.',
        query_objective: 20,
        ...counts(trade, state),
      },
      { query_name: 'Work orders by week', query_type: 'bar_s', ...counts(weekOf, family) },
      { query_name: 'Work orders by day', query_type: 'ltime', ...counts(dayOf, state) },
      { query_name: 'Open and done by week', query_type: 'area', ...counts(weekOf, state) },
      {
        query_name: 'Downtime and availability',
        query_type: 'line',
        query_nb_right_y: '1',
        query_unit: 'min',
        query_unit2: '%',
        run: availability,
      },
      { query_name: 'Work orders by asset', query_type: 'table', ...assetTable },
    ],
  },
  {
    name: 'Druckluft: Messwerte der Schraubenkompressoren mit Öltemperatur und Leistungsaufnahme',
    days: 35,
    queries: [
      {
        query_name: 'Pressure and oil temperature',
        query_type: 'ltime',
        query_nb_right_y: '1',
        query_unit: 'bar',
        query_unit2: '°C',
        run: readingLine,
      },
      { query_name: 'Readings', query_type: 'table', run: readingTable },
    ],
  },
  {
    name: 'Energy',
    days: 365,
    queries: [
      { query_name: 'Gas by meter', query_type: 'bar', query_unit: 'MWh', run: () => ({ data: null, theader: [] }) },
      { query_name: 'Electricity by hall', query_type: 'bar', query_unit: 'MWh', run: energy },
      { query_name: 'Solar power', query_type: 'area', query_unit: 'MWh', run: nothing('xkey', 'Roof', 'Car park') },
      { query_name: 'Alarms of the meters', query_type: 'table', run: nothing('Meter', 'Time') },
      { query_name: 'Losses', query_type: 'pie', run: nothing() },
    ],
  },
  { name: 'New report', days: 30, queries: [] },
  ...[
    'Line A',
    'Line B',
    'Melt shop',
    'Machining',
    'Surface',
    'Utilities',
    'Logistics',
    'Cranes',
    'Robots',
    'Presses',
    'Pumps',
    'Forklifts',
    'Safety',
  ].map((name) => ({
    name: `Shift report: ${name}`,
    days: 7,
    queries: [{ query_name: 'Work orders by type', query_type: 'donut', ...shares(kind) }],
  })),
];
