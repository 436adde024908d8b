import type { World } from '../plant/world';
import { found, need, type Api } from './api';

type Row = Record<string, string | number | null>;
type Column = [description: string, type: string, more?: { unit?: string; required?: 1; readonly?: 1 }];

export interface StoredRow {
  /** The record to which the row belongs. */
  target: number;
  table: string;
  row: Row;
}

/** The members of a row begin with the table's name, where that of an asset's table is shorter. */
const prefixOf = (table: string) => table.replace('register_', '');

export const tableRow = (table: string, id: number, values: string[]): Row => ({
  [`${prefixOf(table)}_id`]: id,
  ...Object.fromEntries(
    Array.from({ length: 10 }, (_, at) => [`${prefixOf(table)}_field_${at + 1}`, values[at] ?? '']),
  ),
});

/** The free tables of one kind of record, which those may change who may change the record. */
export function serveTables(
  api: Api,
  records: string,
  kind: {
    right: number;
    columns: Record<string, Column[]>;
    rows: (world: World) => StoredRow[];
    target: (world: World, segment: string | undefined) => number;
  },
): void {
  const path = `${records}/:id/freetables/:table`;
  const { columns, rows, right } = kind;

  api.get(path, ({ world, params }) => {
    const table = params['table']!;
    const target = kind.target(world, params['id']);
    return {
      fields: found(columns[table]).map(([field_description, field_type, more], at) => ({
        field_name: `${prefixOf(table)}_field_${at + 1}`,
        field_description,
        field_type,
        unit: '',
        required: 0,
        readonly: 0,
        ...more,
      })),
      items: rows(world)
        .filter((known) => known.target === target && known.table === table)
        .map((known) => known.row),
    };
  });

  api.post<Row>(path, ({ world, user, params, body }) => {
    need(user, right, 2);
    const table = params['table']!;
    found(columns[table]);
    const id = world.newId();
    const target = kind.target(world, params['id']);
    rows(world).unshift({ target, table, row: { ...body, [`${prefixOf(table)}_id`]: id } });
    return { id };
  });

  // Here the row's id stands where the record's stood.
  const find = (world: World, { id, table = '' }: Record<string, string>) =>
    found(rows(world).find((known) => known.table === table && known.row[`${prefixOf(table)}_id`] === Number(id)));
  api.put<Row>(path, ({ world, user, params, body }) => {
    need(user, right, 2);
    Object.assign(find(world, params).row, body);
  });
  api.delete(path, ({ world, user, params }) => {
    need(user, right, 2);
    rows(world).splice(rows(world).indexOf(find(world, params)), 1);
  });
}
