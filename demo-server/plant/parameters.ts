import type { Asset } from './assets';

/** Of the asset codes that begin so; the first that fits counts. Limits: alarm low, warning low, warning high, alarm high. */
const KINDS: [start: RegExp, suffix: string, name: string, unit: string, usual: number, limits: number[]][] = [
  [/^DC-\d+-H|^TP-/, 'PRES', 'Hydraulic pressure', 'bar', 160, [120, 140, 180, 200]],
  [/^CO-/, 'PRES', 'Outlet pressure', 'bar', 7.2, [5, 6, 8, 9]],
  [/^PU-/, 'VIB', 'Vibration at the bearing', 'mm/s', 2.1, [0, 0, 4.5, 7.1]],
  [/^SF-\d+$/, 'TEMP', 'Temperature of the molten metal', '°C', 715, [650, 680, 745, 770]],
  [/^(?!VA-)/, 'TEMP', 'Temperature of the main drive', '°C', 48, [0, 5, 70, 85]],
];

/** What else is measured on a few machines. A limit of 0 is none; some have moved away from their usual value. */
const FURTHER: Record<
  string,
  [suffix: string, name: string, unit: string, usual: number, limits: number[], last?: number][]
> = {
  'CO-501': [
    ['OIL', 'Öltemperatur am Verdichterblock hinter dem Thermostatventil', '°C', 78, [0, 0, 90, 105], 93],
    ['VIB', 'Vibration at the bearing', 'mm/s', 2.4, [0, 0, 4.5, 7.1], 7.6],
    ['HRS', 'Running hours', 'h', 41280, []],
    ['DEW', 'Pressure dew point', '°C', 3, [0, 0, 7, 10]],
  ],
  'PC-401-O': Array.from({ length: 49 }, (_, at) => [
    `Z${at + 1}`,
    `Zone ${at + 1}`,
    '°C',
    186,
    [170, 178, 194, 202],
    186 + ((at * 7) % 19) - 9,
  ]),
};

/** One measured value of each machine, and the others behind them. */
export const createParameters = (assets: Asset[]) => [
  ...assets.flatMap(({ id, code }) => {
    const kind = KINDS.find(([start]) => start.test(code));
    if (!kind) return [];
    const [, suffix, name, unit, usual, limits] = kind;
    return [{ id, asset_id: id, code: `${code}-${suffix}`, name, unit, usual, last_value: usual, limits }];
  }),
  ...Object.entries(FURTHER).flatMap(([asset, parameters]) => {
    const { id } = assets.find(({ code }) => code === asset)!;
    return parameters.map(([suffix, name, unit, usual, limits, last_value = usual], at) => ({
      ...{ id: id * 100 + at, asset_id: id, code: `${asset}-${suffix}`, name, unit, usual, last_value, limits },
    }));
  }),
];

export type Parameter = ReturnType<typeof createParameters>[number];
