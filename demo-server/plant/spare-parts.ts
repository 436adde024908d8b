import { pictureUrl } from '../files/pictures';

/** code | name | specification | storage bin | quantity | unit | price */
const CATALOGUE = `
HY-1042|Hydraulikschlauch DN 12 mit beidseitigem 90°-Bogen|800 mm, 350 bar|A-03-2|14|pc|38.9
HY-1107|Sealing kit for cylinder|Ø 80, NBR|A-03-5|6|pc|54
HY-2001|Hydraulic oil HLP 46|ISO VG 46|OIL-1|380|l|3.15
FI-3010|Return filter element|10 µm|A-05-1|9|pc|71.5
BE-4205|Deep groove ball bearing|6205-2RS|B-01-4|32|pc|6.8
BE-4312|Spherical roller bearing|22312 E|B-01-7|3|pc|186
BL-5001|V-belt set|SPB 2240, 3 pc|B-04-1|5|set|92.4
EL-6010|Motor protection switch|6.3-10 A|C-02-3|8|pc|64.2
EL-6122|Inductive sensor M12|PNP, 4 mm, 5 m cable|C-02-6|21|pc|27.3
EL-6200|Light barrier with reflector|24 V, 6 m|C-02-9|0|pc|118
VA-7015|Vacuum valve|G 1/2, 24 V|A-07-2|2|pc|342
IG-8001|Ignition electrode for burner|230 mm|D-01-1|4|pc|48
HY-1210|Quick coupling with flat face|ISO 16028, 1/2"|A-03-7|17|pc|29.6
FI-3022|Suction strainer|G 1 1/2, 125 µm|A-05-4|2|pc|33.2
BL-5010|Coupling spider|GS 38, 92 Shore A|B-04-3|12|pc|11.9
EL-6301/2#B|Relay <24 V> & socket "R"|2 changeover contacts|C-02-1|40|pc|7.4
VA-7020|Wartungssatz für Vakuumpumpe mit Drehschiebern, Ölfilter und Dichtungen|VP 250|A-07-4|1|set|289
IG-8010|Flame detector|UV, 24 V|D-01-3|0|pc|395
`;

const FAMILIES: Record<string, string> = {
  HY: 'Hydraulics',
  FI: 'Filters',
  BE: 'Bearings',
  BL: 'Drives',
  EL: 'Electrics',
  VA: 'Vacuum technology',
  IG: 'Burners',
};

/** What parts and the articles behind them are sorted by. */
export function categoryOf(code: string) {
  const family = code.slice(0, 2);
  return {
    sp_category_code: family,
    sp_category_name: FAMILIES[family] ?? '',
    sp_class_code: 'W',
    sp_class_name: 'Wear part',
    sp_classification_code: 'B',
    sp_classification_name: 'Stops one machine',
  };
}

/** The stock of the small parts: each size of each kind lies there. */
export const SMALL_PARTS = 3;

const SCREWS = [
  ['SB', 'Hexagon bolt', 'ISO 4017'],
  ['SC', 'Socket head screw', 'ISO 4762'],
  ['SK', 'Countersunk screw', 'ISO 10642'],
  ['SS', 'Hexagon bolt with shank', 'ISO 4014'],
  ['ST', 'Set screw', 'ISO 4026'],
];
const DIAMETERS = [3, 4, 5, 6, 8, 10, 12, 16, 20, 24];
const LENGTHS = Array.from({ length: 20 }, (_, at) => 10 + at * 5);
const STRENGTHS = ['8.8', '10.9'];

const smallParts = () =>
  SCREWS.flatMap(([kind = '', name = '', norm = ''], shelf) =>
    DIAMETERS.flatMap((diameter, row) =>
      LENGTHS.flatMap((length, box) =>
        STRENGTHS.map((strength) => {
          const size = `${String(diameter).padStart(2, '0')}-${String(length).padStart(3, '0')}`;
          return {
            code: `${kind}-${size}-${strength.replace('.', '')}`,
            name: `${name} M${diameter}×${length}`,
            specification: `${norm}, ${strength}`,
            bin: `${'EFGHJ'[shelf]}-${String(row + 1).padStart(2, '0')}-${String(box + 1).padStart(2, '0')}`,
            quantity: 20 + ((diameter * 7 + length * 3) % 180),
            unit: 'pc',
            price: Math.round(diameter * length * 0.08) / 100 + 0.02,
          };
        }),
      ),
    ),
  );

const catalogue = () =>
  CATALOGUE.trim()
    .split('\n')
    .map((line, at) => {
      const [code = '', name = '', specification = '', bin = '', quantity, unit = '', price] = line.split('|');
      return {
        ...{ id: at + 1, code, name, specification, bin, quantity: Number(quantity), unit, price: Number(price) },
        minimum: 2 as number | null,
        maximum: 50 as number | null,
        description: at
          ? ''
          : '<p>Rinse before fitting. <b>Never reuse</b> the sealing rings.</p><script>document.title = 1</script>',
        /** The stock that it belongs to, by id. */
        stock_id: code.startsWith('VA') ? 2 : 1,
        picture: at % 3 ? '' : pictureUrl(at + 1, 400, 250),
      };
    });

export type SparePart = ReturnType<typeof catalogue>[number];

/** How a part shows wherever it is named. */
export const partNames = ({ code, name, specification, bin, unit }: SparePart) => ({
  sp_code: code,
  sp_name: name,
  sp_specification: specification,
  sp_storage_bin: bin,
  sp_unit: unit,
});

export function createSpareParts(): SparePart[] {
  const parts = catalogue();
  const others = { minimum: 20, maximum: 500, description: '', stock_id: SMALL_PARTS, picture: '' };
  return [...parts, ...smallParts().map((part, at) => ({ ...part, ...others, id: parts.length + at + 1 }))];
}
