import { refuse, type Area } from '../core/api';
import { SMALL_PARTS, type SparePart } from '../plant/spare-parts';
import { sample, type World } from '../plant/world';
import { levelIn, move } from './data';
import { documentRoutes, named, place, type DocumentLine, type KindOfDocument, type StockDocument } from './documents';

const stockOf = ({ values }: StockDocument) => Number(values['adjustment_location_id']);

const adjustments = sample((world): StockDocument[] => {
  const storekeeper = world.people[1]!;
  const small = world.spareParts.filter(({ stock_id }) => stock_id === SMALL_PARTS);
  const adjustment = (
    [id, status, hours, type, stock]: [number, number, number, number, number],
    description: string,
    parts: SparePart[],
    counted: (at: number) => number | '',
  ) => ({
    ...{ id, code: `AD-${id}`, status, creator: storekeeper, signature: '', submit_to: null },
    values: {
      adjustment_type: type,
      adjustment_location_id: stock,
      adjustment_description: description,
      adjustment_time: world.time(hours),
    },
    lines: parts.map((part, at) => {
      const difference = counted(at);
      return {
        ...{ id: id * 10_000 + at, part },
        values: {
          adjustment_qty_expected: part.quantity,
          adjustment_qty_counted: difference === '' ? '' : part.quantity + difference,
          adjustment_details_remarks: difference && difference < 0 ? 'Counted twice' : '',
        },
      };
    }),
  });
  const some = (at: number) => (at % 5 ? 0 : (at % 3) - 1);
  return [
    adjustment([7301, 6, -24 * 9, 1, 1], 'Hose damaged in the store', world.spareParts.slice(0, 1), () => -1),
    adjustment([7302, 0, -3, 2, 1], 'Shelves A to D', world.spareParts.slice(0, 14), (at) => (at < 6 ? some(at) : '')),
    adjustment([7303, 0, -24, 2, 3], 'Shelf E, row 1', small.slice(0, 15), some),
    adjustment([7304, 6, -24 * 30, 2, 3], 'Shelf F, row 1', small.slice(400, 431), some),
    adjustment([7305, 0, -5, 3, 3], 'Yearly inventory', small, (at) => (at < 240 ? some(at) : '')),
    ...Array.from({ length: 12 }, (_, at) =>
      adjustment([7306 + at, 6, -24 * (40 + at), 1, 3], 'Found while tidying up', [small[at * 9]!], () => 1),
    ),
  ];
});

/** What was counted beside what there should have been; nothing for what nobody has counted. */
function moved({ values }: DocumentLine): number {
  const { adjustment_qty_counted: counted, adjustment_qty_expected: expected } = values;
  return counted === '' ? 0 : Number(counted) - Number(expected);
}

const kind: KindOfDocument = {
  kind: 'adjustment',
  right: 19,
  workflow: 14,
  documents: adjustments,
  header: ['adjustment_type', 'adjustment_location_id', 'adjustment_description', 'adjustment_time'],
  line: ['adjustment_qty_counted', 'adjustment_details_remarks'],
  quantity: 'adjustment_qty_counted',
  listed: true,
  row: (_, { values }) => ({ description: values['adjustment_description'] }),
  names: (world: World, document) => named('location', place(world, stockOf(document))),
  check: (world, values) => {
    if (!place(world, values['adjustment_location_id'])) throw refuse(400, 'The stock is missing.');
    if (![1, 2, 3].includes(Number(values['adjustment_type']))) throw refuse(400, 'The type is missing.');
  },
  /** What is expected stands since the part was first counted. */
  checkLine: (world, document, line) => {
    const before = document.lines.find(({ id, part }) => id === line.id && part === line.part);
    const { quantity } = levelIn(world, line.part, stockOf(document));
    line.values['adjustment_qty_expected'] = before?.values['adjustment_qty_expected'] ?? quantity;
  },
  book: (world, document) => {
    for (const line of document.lines) if (moved(line)) move(world, line.part, stockOf(document), moved(line));
  },
  moved,
};

export const stockAdjustments: Area = (api) => documentRoutes(api, kind);
