import { refuse, type Area } from '../core/api';
import { sample, type World } from '../plant/world';
import { move } from './data';
import { documentRoutes, named, place, quantityOf, type KindOfDocument, type StockDocument } from './documents';

const supplier = (world: World, { values }: StockDocument) =>
  world.suppliers.find(({ id }) => id === Number(values['supplier_id']));
const isFromStock = ({ values }: StockDocument) => Number(values['receipt_origin']) === 1;

const receipts = sample((world): StockDocument[] => {
  const [storekeeper, second] = [world.people[1]!, world.people[22]!];
  const receipt = (id: number, status: number, hours: number, supplier_id: number, lines: [number, number][]) => ({
    ...{ id, code: `RE-${id}`, status, creator: id % 2 ? storekeeper : second, signature: '' },
    submit_to: status === 5 ? storekeeper.id : null,
    values: {
      receipt_origin: supplier_id ? 0 : 1,
      receipt_from_stock_id: supplier_id ? null : 2,
      supplier_id: supplier_id || null,
      receipt_location_id: 1,
      receipt_time: world.time(hours),
      receipt_delivery_note: supplier_id ? `LS ${id * 7}` : '',
    },
    lines: lines.map(([sp_id, receipt_qty], at) => ({
      id: id * 10 + at,
      part: world.spareParts[sp_id - 1]!,
      values: { receipt_qty, receipt_sp_unit_price: world.spareParts[sp_id - 1]!.price },
    })),
  });
  return [
    receipt(7001, 6, -24 * 40, 1, [
      [1, 10],
      [2, 4],
    ]),
    receipt(7002, 5, -20, 1, [
      [1, 5],
      [13, 10],
    ]),
    receipt(7003, 0, -3, 4, [[9, 20]]),
    receipt(7004, 9, -24 * 12, 7, [[4, 6]]),
    receipt(7005, 6, -24 * 11, 0, [[5, 8]]),
    ...Array.from({ length: 14 }, (_, at) => receipt(7006 + at, 6, -24 * (30 - at), (at % 8) + 1, [[at + 1, at + 2]])),
  ];
});

const kind: KindOfDocument = {
  kind: 'receipt',
  right: 16,
  workflow: 11,
  documents: receipts,
  header: [
    'receipt_origin',
    'receipt_from_stock_id',
    'supplier_id',
    'receipt_location_id',
    'receipt_time',
    'receipt_delivery_note',
  ],
  line: ['receipt_qty', 'receipt_sp_unit_price'],
  quantity: 'receipt_qty',
  row: (world, receipt) => ({
    origin: (isFromStock(receipt) ? place(world, receipt.values['receipt_from_stock_id']) : supplier(world, receipt))
      ?.name,
  }),
  names: (world, receipt) => ({
    ...named('supplier', supplier(world, receipt)),
    ...named('from_stock', place(world, receipt.values['receipt_from_stock_id'])),
    ...named('location', place(world, receipt.values['receipt_location_id'])),
  }),
  check: (world, values) => {
    if (!place(world, values['receipt_location_id'])) throw refuse(400, 'The receiving stock is missing.');
    const isMissing =
      Number(values['receipt_origin']) === 1 ? !values['receipt_from_stock_id'] : !values['supplier_id'];
    if (isMissing) throw refuse(400, 'The origin is missing.');
  },
  checkLine: (_, __, line) => {
    if (!(quantityOf(kind, line) > 0)) throw refuse(400, 'The quantity is missing.');
  },
  book: (world, receipt) => {
    for (const line of receipt.lines) {
      const quantity = quantityOf(kind, line);
      if (isFromStock(receipt)) move(world, line.part, Number(receipt.values['receipt_from_stock_id']), -quantity);
      move(world, line.part, Number(receipt.values['receipt_location_id']), quantity);
    }
  },
  moved: (line) => quantityOf(kind, line),
};

export const stockReceipts: Area = (api) => documentRoutes(api, kind);
