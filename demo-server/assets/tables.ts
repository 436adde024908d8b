import { A, type Area } from '../core/api';
import { serveTables, tableRow } from '../core/free-tables';
import { sample } from '../plant/world';
import { findEntry } from './data';

const FUSES = [
  ['F1', '63', 'Hydraulic pump', 'gG'],
  ['F2', '16', 'Steuerspannung und Beleuchtung im Schaltschrank', 'gG'],
  ['F3', '10', 'Cooling fan', 'aM'],
];

const rows = sample(({ assets, newId, day }) => {
  return [
    ...FUSES.map((values) => ({ asset: 'TP-210', table: 'asset_register_ft1', values })),
    {
      asset: 'TP-210',
      table: 'asset_register_ft2',
      values: ['Guide columns', 'Grease KP2K', '12', day(-12), '00:15', 'Four nipples, two strokes each'],
    },
    { asset: 'A/B#1', table: 'asset_register_ft2', values: ['Drive drum', 'Grease KP2K', '20', day(-30), '00:10', ''] },
  ].map(({ asset, table, values }) => ({
    target: assets.find(({ code }) => code === asset)!.id,
    table,
    row: tableRow(table, newId(), values),
  }));
});

export const tables: Area = (api) =>
  serveTables(api, `${A}/assets/register`, {
    right: 10,
    rows,
    target: (world, code) => findEntry(world, code).id,
    columns: {
      asset_register_ft1: [
        ['Fuse', 'text', { required: 1 }],
        ['Rated current', 'number', { unit: 'A' }],
        ['Protects', 'text'],
        ['Characteristic', 'select'],
      ],
      asset_register_ft2: [
        ['Lubrication point', 'text', { required: 1 }],
        ['Lubricant', 'select', { readonly: 1 }],
        ['Amount', 'number', { unit: 'g' }],
        ['Last lubricated', 'date'],
        ['Time needed', 'time'],
        ['Remark', 'text'],
      ],
    },
  });
