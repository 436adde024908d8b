import { sample } from '../plant/world';

type Entry = { id: number; code: string; name: string };

let lastId = 0;
const entries = (lines: string): Entry[] =>
  lines
    .trim()
    .split('\n')
    .map((line) => {
      const [, code = '', name = ''] = /^(\S+) (.+)$/.exec(line)!;
      return { id: ++lastId, code, name };
    });

/** The first is the status of a new asset. */
export const statuses = entries(`
RUN In operation
STB Standby
REP Under repair
OUT Out of service
SCR Scrapped`);

export const criticalities = entries(`
A Stops the plant
B Stops a line
C Has a replacement
D Without effect on production`);

export const functions = entries(`
MEL Melting and keeping warm
CAS Casting
MAC Machining
SUR Surface treatment
MED Supply of media
LIF Lifting and transport
TES Testing and measuring`);

export const classGroups = [
  {
    label: 'Production',
    rows: entries(`
FURN Furnaces
CAST Die casting machines
PRES Presses
TOOL Machine tools
ROBO Robots`),
  },
  {
    label: 'Utilities',
    rows: entries(`
COMP Compressors and dryers
PUMP Pumps, valves and cooling
ELEC Electrical supply`),
  },
  {
    label: 'Fördertechnik, Krane und innerbetrieblicher Transport',
    rows: entries(`
CRAN Cranes
TRUC Industrial trucks
CONV Conveyors`),
  },
  { label: 'Other', rows: entries('MISC Other equipment') },
];
const classes = classGroups.flatMap(({ rows }) => rows);

export const types = Object.entries({
  FURN: ['Shaft', 'Holding', 'Curing'],
  CAST: ['Cold-chamber', 'Hot-chamber'],
  PRES: ['Hydraulic', 'Mechanical'],
  TOOL: ['Milling', 'Turning', 'Grinding'],
  ROBO: ['Six-axis', 'Gantry'],
  COMP: ['Screw', 'Dryer'],
  PUMP: ['Centrifugal', 'Valve', 'Cooling'],
  ELEC: ['Transformer', 'Generator', 'Battery'],
  CRAN: ['Bridge', 'Jib'],
  TRUC: ['Forklift'],
  CONV: ['Belt', 'Chain'],
}).flatMap(([code, names]) => {
  const { id } = classes.find((entry) => entry.code === code)!;
  return names.map((type) => ({ asset_type_id: ++lastId, class_id: id, type }));
});

/** More than one page of them. */
export const costCenters = sample(({ locations }) =>
  locations.map(({ id, name }) => ({ id: 700 + id, code: String(4000 + id * 10), name })),
);

/** What the beginning of an asset's code tells of it: class, type, function, model, number of its supplier. */
const KINDS: [start: RegExp, className: string, type: string, functionCode: string, model: string, supplier: number][] =
  [
    [/^SF-/, 'FURN', 'Shaft', 'MEL', 'SO 1500 G', 9],
    [/^PC-/, 'FURN', 'Curing', 'SUR', 'PBA 2.4 × 1.2', 9],
    [/^DC-/, 'CAST', 'Cold-chamber', 'CAS', 'VDK 840 S', 3],
    [/^TP-/, 'PRES', 'Hydraulic', 'CAS', 'EP 63-4S', 1],
    [/^MC-/, 'TOOL', 'Milling', 'MAC', 'HMC 500', 3],
    [/^TU-/, 'TOOL', 'Turning', 'MAC', 'TL 420', 10],
    [/^GR-/, 'TOOL', 'Grinding', 'MAC', 'RG 300', 10],
    [/^RB-/, 'ROBO', 'Six-axis', 'CAS', 'R6-210 F', 16],
    [/^CO-/, 'COMP', 'Screw', 'MED', 'SK 75-8', 5],
    [/^DR-/, 'COMP', 'Dryer', 'MED', 'KT 120', 5],
    [/^PU-/, 'PUMP', 'Centrifugal', 'MED', 'NB 80-200', 5],
    [/^VA-/, 'PUMP', 'Valve', 'MED', 'DN 50', 17],
    [/^(CT|WT)-/, 'PUMP', 'Cooling', 'MED', 'KW 900', 5],
    [/^TR-/, 'ELEC', 'Transformer', 'MED', 'GTO 1600/20', 4],
    [/^GE-/, 'ELEC', 'Generator', 'MED', 'DG 400', 4],
    [/^UP-/, 'ELEC', 'Battery', 'MED', 'US 60', 4],
    [/^CR-/, 'CRAN', 'Bridge', 'LIF', 'ELK 20/18', 8],
    [/^FL-/, 'TRUC', 'Forklift', 'LIF', 'E 25', 8],
    [/^A\/B/, 'CONV', 'Belt', 'LIF', 'GF 600 × 14000', 8],
  ];

export function kindOf(code: string) {
  const [, className, typeName, functionCode, model = '', supplier_id = 0] =
    KINDS.find(([start]) => start.test(code)) ?? [];
  const { id: asset_class_id } = classes.find((entry) => entry.code === (className ?? 'MISC'))!;
  return {
    asset_class_id,
    asset_type_id:
      types.find(({ class_id, type }) => class_id === asset_class_id && type === typeName)?.asset_type_id ?? 0,
    function_id: functions.find((entry) => entry.code === functionCode)?.id ?? 0,
    asset_model: model,
    supplier_id,
    manufacturer_id: supplier_id,
  };
}

/** The display text of a linked entry. */
export const labelOf = (list: Entry[], id: unknown): string => {
  const entry = list.find((known) => known.id === Number(id));
  return entry ? `${entry.code} ${entry.name}` : '';
};
export const classLabel = (id: unknown): string => labelOf(classes, id);
