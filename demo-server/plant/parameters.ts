import type { Asset } from './assets';

/** Of the asset codes that begin so; the first that fits counts. Limits: alarm low, warning low, warning high, alarm high. */
const KINDS: [start: RegExp, suffix: string, name: string, unit: string, usual: number, limits: number[]][] = [
  [/^DC-\d+-H|^TP-/, 'PRES', 'Hydraulic pressure', 'bar', 160, [120, 140, 180, 200]],
  [/^CO-/, 'PRES', 'Outlet pressure', 'bar', 7.2, [5, 6, 8, 9]],
  [/^PU-/, 'VIB', 'Vibration at the bearing', 'mm/s', 2.1, [0, 0, 4.5, 7.1]],
  [/^SF-\d+$/, 'TEMP', 'Temperature of the molten metal', '°C', 715, [650, 680, 745, 770]],
  [/^(?!VA-)/, 'TEMP', 'Temperature of the main drive', '°C', 48, [0, 5, 70, 85]],
];

/** One measured value of each machine. */
export const createParameters = (assets: Asset[]) =>
  assets.flatMap(({ id, code }) => {
    const kind = KINDS.find(([start]) => start.test(code));
    if (!kind) return [];
    const [, suffix, name, unit, last_value, limits] = kind;
    return [{ id, asset_id: id, code: `${code}-${suffix}`, name, unit, last_value, limits }];
  });

export type Parameter = ReturnType<typeof createParameters>[number];
