import type { Chart } from '../../components/chart/chart';
import { API, MOBILE } from '../../providers/server/eam-server';

/** All parameters of the plant; one of them with its readings; its code needs encoding. */
export const PARAMETERS = `${API}/assets/parameters`;
export const PARAMETER = `${MOBILE}/assets/parameters`;

/** A limit that isn't set is null, absent or "". Numbers may come as text. */
type Limit = number | string | null | undefined;

/** A measuring point of an asset. */
export interface Parameter {
  parameter_id: number;
  parameter_code: string;
  parameter_name: string;
  parameter_unit: string;
  /** The texts of the asset and of its location. */
  asset: string;
  location: string;
  parameter_alarm_high?: Limit;
  parameter_warning_high?: Limit;
  parameter_warning_low?: Limit;
  parameter_alarm_low?: Limit;
}

/** What was read, oldest first: each value has its time at the same place. */
export interface ReadingSeries {
  values: (number | string | null)[];
  time: string[];
}

export interface MeasuredParameter {
  item: Parameter;
  readings: ReadingSeries;
}

/** A limit that a parameter has, or that a value has reached. */
export interface ParameterLimit {
  level: number;
  color: 'warning' | 'danger';
  /** The translation key of the message. */
  message: string;
}

/** Of several limits that a value has reached, the last in this order counts. */
const LIMITS = [
  { name: 'parameter_warning_high', isHigh: true, color: 'warning', message: 'WARNING_HIGH_REACHED' },
  { name: 'parameter_alarm_high', isHigh: true, color: 'danger', message: 'ALARM_HIGH_REACHED' },
  { name: 'parameter_warning_low', isHigh: false, color: 'warning', message: 'WARNING_LOW_REACHED' },
  { name: 'parameter_alarm_low', isHigh: false, color: 'danger', message: 'ALARM_LOW_REACHED' },
] as const;

/** NaN for what is no number: it compares with nothing. */
function numberOf(value: Limit): number {
  return value == null || value === '' ? NaN : Number(value);
}

function limitsOf(parameter: Parameter): (ParameterLimit & { isHigh: boolean })[] {
  return LIMITS.map(({ name, ...limit }) => ({ ...limit, level: numberOf(parameter[name]) })).filter(
    ({ level }) => !Number.isNaN(level),
  );
}

/** The limit that the latest reading has reached. */
export function reachedLimit({ item, readings }: MeasuredParameter): ParameterLimit | undefined {
  const value = numberOf(readings.values.at(-1));
  return limitsOf(item).findLast(({ level, isHigh }) => (isHigh ? value >= level : value <= level));
}

/** The readings over time, with the limits across them. */
export function readingChart({ item, readings }: MeasuredParameter, seriesName: string): Chart {
  return {
    kind: 'line',
    name: `${item.parameter_code} ${item.parameter_name}`,
    places: readings.time,
    series: [{ name: seriesName, values: readings.values }],
    timed: true,
    bridged: true,
    unit: item.parameter_unit,
    limits: limitsOf(item).map(({ level, color }) => ({
      value: level,
      kind: color === 'danger' ? 'alarm' : 'warning',
    })),
  };
}
