import { A, type Area } from '../core/api';
import { serveTables, tableRow } from '../core/free-tables';
import { sample } from '../plant/world';
import { findOrder } from './access';

const rows = sample(({ newId, time }) =>
  [
    { table: 'wo_ft1', values: ['Guide left, top', '0.12', 'Good', time(-26).slice(0, 16)] },
    { table: 'wo_ft1', values: ['Guide left, bottom', '0.38', 'Watch', time(-26).slice(0, 16)] },
    { table: 'wo_ft2', values: ['Altöl mit Wasser', '4.5', time(-26).slice(0, 10), '00:20'] },
  ].map(({ table, values }) => ({ target: 4001, table, row: tableRow(table, newId(), values) })),
);

export const tables: Area = (api) =>
  serveTables(api, `${A}/maintenance/work_orders`, {
    right: 42,
    rows,
    target: (world, id) => findOrder(world, id).wo_id,
    columns: {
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
    },
  });
