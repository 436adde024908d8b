import type { Area } from '../areas';
import { A, found, need } from '../core/api';
import { sample } from '../plant/world';
import { findOrder } from './access';

type Row = Record<string, string | number | null>;

/** The columns of each table: name, kind, and unit or marks. */
const COLUMNS: Record<string, [description: string, type: string, more?: { unit?: string; required?: 1 }][]> = {
  wo_ft1: [
    ['Measuring point', 'text', { required: 1 }],
    ['Value', 'number', { unit: 'mm' }],
    ['State', 'select'],
    ['Measured at', 'datetime'],
  ],
  wo_ft2: [
    ['Waste', 'text', { required: 1 }],
    ['Weight', 'number', { unit: 'kg' }],
    ['Collected on', 'date'],
    ['Time needed', 'time'],
  ],
};

const row = (table: string, id: number, values: string[]): Row => ({
  [`${table}_id`]: id,
  ...Object.fromEntries(Array.from({ length: 10 }, (_, at) => [`${table}_field_${at + 1}`, values[at] ?? ''])),
});

const rows = sample(({ newId, time }) =>
  [
    { table: 'wo_ft1', values: ['Guide left, top', '0.12', 'Good', time(-26).slice(0, 16)] },
    { table: 'wo_ft1', values: ['Guide left, bottom', '0.38', 'Watch', time(-26).slice(0, 16)] },
    { table: 'wo_ft2', values: ['Altöl mit Wasser', '4.5', time(-26).slice(0, 10), '00:20'] },
  ].map(({ table, values }) => ({ wo_id: 4001, table, row: row(table, newId(), values) })),
);

export const tables: Area = (api) => {
  const path = `${A}/maintenance/work_orders/:id/freetables/:table`;

  api.get(path, ({ world, params }) => {
    const table = params['table']!;
    const { wo_id } = findOrder(world, params['id']);
    return {
      fields: found(COLUMNS[table]).map(([field_description, field_type, more], at) => ({
        field_name: `${table}_field_${at + 1}`,
        field_description,
        field_type,
        unit: '',
        required: 0,
        readonly: 0,
        ...more,
      })),
      items: rows(world)
        .filter((known) => known.wo_id === wo_id && known.table === table)
        .map((known) => known.row),
    };
  });

  api.post<Row>(path, ({ world, user, params, body }) => {
    need(user, 42, 2);
    const table = params['table']!;
    found(COLUMNS[table]);
    const id = world.newId();
    const { wo_id } = findOrder(world, params['id']);
    rows(world).unshift({ wo_id, table, row: { ...body, [`${table}_id`]: id } });
    return { id };
  });

  // Here the row's id stands where the work order's stood.
  const find = (world: Parameters<typeof rows>[0], { id, table }: Record<string, string>) =>
    found(rows(world).find((known) => known.table === table && known.row[`${table}_id`] === Number(id)));
  api.put<Row>(path, ({ world, user, params, body }) => {
    need(user, 42, 2);
    Object.assign(find(world, params).row, body);
  });
  api.delete(path, ({ world, user, params }) => {
    need(user, 42, 2);
    rows(world).splice(rows(world).indexOf(find(world, params)), 1);
  });
};
