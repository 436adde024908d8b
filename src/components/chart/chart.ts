/** A number as the server sends it, maybe as text; nothing draws nothing. */
export type Figure = number | string | null | undefined;

interface ChartSeries {
  name: string;
  /** One for each place of the chart. */
  values: readonly Figure[];
  /** Measured on the axis at the right. */
  right?: boolean;
}

/** A line across the chart. */
export interface ChartLimit {
  value: Figure;
  kind: 'alarm' | 'warning' | 'goal';
}

/** What a chart says; how it is drawn is the component's matter. */
export interface Chart {
  /** In a pie and a donut each place is a slice of the only series. */
  kind: 'line' | 'area' | 'bar' | 'pie' | 'donut';
  /** Told to those who don't see the chart. */
  name: string;
  /** The places along the chart: categories in their order, or times of the server in any order. */
  places: readonly (string | number)[];
  series: readonly ChartSeries[];
  /** The places are times, each as far from the next as it was. */
  timed?: boolean;
  /** The bars of one place stand on one another. */
  stacked?: boolean;
  /** Lines go on over places without a value. */
  bridged?: boolean;
  limits?: readonly ChartLimit[];
  unit?: string;
  rightUnit?: string;
  /** The grid has no fractions, as for pieces. */
  whole?: boolean;
  /** Each value is written beside its point, bar or slice. */
  labelled?: boolean;
  legend?: boolean;
}

/** What was tapped, by its number in `series` and `places`. */
export interface ChartTap {
  series: number;
  index: number;
}

const PALETTE = [
  ...['#0b62a4', '#00ae35', '#dec100', '#f37600', '#5f5f5f', '#f20000'],
  ...['#8a37a7', '#00d2cb', '#825300', '#cb41cd', '#b51717', '#1739b5'],
];

/** The colour of a series or slice; on a dark ground, a lighter one. */
export function colourOf(index: number, dark = false): string {
  const colour = PALETTE[index % PALETTE.length];
  return dark ? colour.replace(/[^#]{2}/g, (part) => Math.round(parseInt(part, 16) * 0.6 + 102).toString(16)) : colour;
}

export function toNumber(figure: Figure): number | null {
  const value = typeof figure === 'string' ? Number(figure.trim() || NaN) : (figure ?? NaN);
  return Number.isFinite(value) ? value : null;
}

/** The limits that are set, the highest first. A pie has no place for them. */
export function limitsOf(chart: Chart): { value: number; kind: ChartLimit['kind'] }[] {
  return ((!isRound(chart) && chart.limits) || [])
    .flatMap(({ value, kind }) => {
      const level = toNumber(value);
      return level === null ? [] : [{ value: level, kind }];
    })
    .sort((one, other) => other.value - one.value);
}

export function isRound({ kind }: Chart): boolean {
  return kind === 'pie' || kind === 'donut';
}
