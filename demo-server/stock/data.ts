import type { Asset } from '../plant/assets';
import { SMALL_PARTS, type SparePart } from '../plant/spare-parts';
import { sample, type World } from '../plant/world';

/** How much of a part lies in a stock. The part's own `quantity` is the sum. */
interface StockLevel {
  sp_id: number;
  stock_id: number;
  quantity: number;
  bin: string;
}

const levels = sample(({ spareParts }): StockLevel[] =>
  spareParts.flatMap(({ id: sp_id, quantity, bin, stock_id }) => {
    // The casting hall keeps a few of the common parts at hand.
    const atHand = quantity > 10 && stock_id !== SMALL_PARTS ? 4 : 0;
    const main = { sp_id, stock_id, quantity: quantity - atHand, bin };
    return atHand ? [main, { sp_id, stock_id: 2, quantity: atHand, bin: 'CAGE-1' }] : [main];
  }),
);

export const levelsOf = (world: World, part: SparePart): StockLevel[] =>
  levels(world).filter(({ sp_id }) => sp_id === part.id);

/** The part's level in a stock; a part that never lay there gets one. */
export function levelIn(world: World, part: SparePart, stock_id: number): StockLevel {
  let level = levelsOf(world, part).find((known) => known.stock_id === stock_id);
  if (!level) levels(world).push((level = { sp_id: part.id, stock_id, quantity: 0, bin: '' }));
  return level;
}

/** Changes a part's quantity in a stock, by a negative number when parts leave it. */
export function move(world: World, part: SparePart, stock_id: number, quantity: number): void {
  levelIn(world, part, stock_id).quantity += quantity;
  part.quantity += quantity;
}

/** Screws are in nobody's list. */
export const isInBom = (asset: Asset | undefined, part: SparePart): boolean =>
  asset !== undefined && part.stock_id !== SMALL_PARTS && (asset.id + part.id) % 4 === 0;

export interface Article {
  id: number;
  code: string;
  name: string;
  specification: string;
  unit: string;
  picture: string;
}

/** Each part is made from the article that its code begins with. */
const ARTICLES = `
HY-10|Hydraulic hose|pressed, EN 857|pc
HY-11|Sealing kit|NBR or FKM|set
HY-12|Hydraulic coupling|ISO 16028|pc
HY-20|Hydraulic oil|HLP|l
FI-30|Filter element|glass fibre|pc
BE-42|Rolling bearing|DIN 625, DIN 635|pc
BE-43|Rolling bearing, heavy|DIN 635|pc
BL-50|Antriebselemente für Riemen- und Kettentriebe einschließlich Kupplungen|DIN 7753|set
EL-60|Switchgear|DIN rail|pc
EL-61|Proximity sensor|M8 to M30|pc
EL-62|Light barrier|24 V|pc
EL-63/1#A|Relay <24 V>|plug-in|pc
VA-70|Vacuum equipment|G 1/2 to G 2|pc
IG-80|Burner equipment|EN 298|pc
PN-90|Pneumatic cylinder|ISO 15552|pc
PN-91|Pneumatic valve|ISO 5599|pc
LU-95|Grease cartridge|400 g, NLGI 2|pc
`;

export const articles = sample(({ spareParts }): Article[] =>
  ARTICLES.trim()
    .split('\n')
    .map((line, at) => {
      const [code = '', name = '', specification = '', unit = ''] = line.split('|');
      const picture = spareParts.find((part) => part.code.startsWith(code))?.picture ?? '';
      return { id: at + 1, code, name, specification, unit, picture };
    }),
);
