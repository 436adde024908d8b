import type { EChartsOption, SeriesOption } from 'echarts';
import { Chart, colourOf, isRound, limitsOf, toNumber } from './chart';
import { ChartWords, moment } from './chart-words';

/** Where a chart is drawn. */
export interface Ground {
  width: number;
  height: number;
  font: string;
  dark: boolean;
  words: ChartWords;
}

const GROUND = 'var(--ion-item-background)';
const TEXT = 'var(--ion-text-color)';
const QUIET = 'var(--ion-color-medium)';
const LINE = 'var(--ion-border-color)';
const LIMITS = { alarm: 'var(--ion-color-danger)', warning: 'var(--ion-color-warning)', goal: TEXT };

/** Text over lines and bars. */
const READABLE = { color: TEXT, fontSize: 11, textBorderColor: GROUND, textBorderWidth: 3 };

const UPRIGHT = { rotate: 90, align: 'left', verticalAlign: 'middle', distance: 6 };

const DAY = 86_400_000;

/** The width of a letter in the labels of the axes, a little more than it needs on average. */
const LETTER = 5.8;

export function chartOptions(chart: Chart, ground: Ground): EChartsOption {
  return {
    animation: false,
    useUTC: true,
    textStyle: { fontFamily: ground.font, color: TEXT },
    tooltip: {
      trigger: isRound(chart) ? 'item' : 'axis',
      // At the top, on the side away from the thumb.
      position: ([x], _, __, ___, { contentSize }) => [x < ground.width / 2 ? ground.width - contentSize[0] : 0, 0],
      transitionDuration: 0,
      backgroundColor: GROUND,
      borderColor: LINE,
      padding: [8, 12],
      axisPointer: {
        type: chart.kind === 'bar' ? 'shadow' : 'line',
        snap: true,
        lineStyle: { color: QUIET },
        label: { show: false },
      },
      formatter: (shown) => {
        const [{ data, dataIndex }] = [shown].flat();
        return tooltip(chart, ground, isRound(chart) ? dataIndex : (data as number[])[2]);
      },
    },
    ...(isRound(chart) ? { series: slices(chart, ground) } : axes(chart, ground)),
  };
}

function slices(chart: Chart, { dark, words, width, height }: Ground): SeriesOption {
  const values = chart.series[0]?.values ?? [];
  const fontSize = width < 240 ? 11 : 13;
  // Beside the slices stand their lines and values, which are never cut.
  const beside = chart.labelled ? 24 + (longestValue(chart, words, chart.unit) * fontSize) / 10 : 0;
  const radius = Math.max(30, Math.min((Math.min(width, height) / 2) * (beside ? 0.76 : 0.92), width / 2 - beside));
  return {
    type: 'pie',
    radius: [chart.kind === 'donut' ? radius * 0.58 : 0, radius],
    stillShowZeroSum: false,
    data: chart.places.map((name, index) => ({
      name: String(name),
      value: toNumber(values[index]) ?? '-',
      itemStyle: { color: colourOf(index, dark) },
    })),
    itemStyle: { borderColor: GROUND, borderWidth: 2 },
    emphasis: { disabled: true },
    emptyCircleStyle: { color: LINE },
    label: {
      show: !!chart.labelled,
      color: TEXT,
      fontSize,
      fontWeight: 600,
      overflow: 'none',
      formatter: ({ dataIndex }) => words.value(values[dataIndex], chart.unit),
    },
    labelLine: { length: 8, length2: 6 },
  };
}

function axes(chart: Chart, ground: Ground): EChartsOption {
  if (chart.series.every(({ right }) => right))
    chart = { ...chart, unit: chart.rightUnit, series: chart.series.map((one) => ({ ...one, right: false })) };
  const { words, width } = ground;
  const small = width < 240;
  const limits = limitsOf(chart);
  // A measured value is read against its limits, which may lie far from zero.
  const measured = limits.some(({ kind }) => kind !== 'goal');
  const levels = [...limits.map(({ value }) => value), ...(measured ? [] : [0])];
  const twoSided = chart.series.some(({ right }) => right);
  const valueAxis = (unit = '') => {
    // A short unit follows each number, a long one heads the axis.
    const heads = unit.length > 3;
    return {
      type: 'value' as const,
      splitNumber: small ? 3 : 5,
      minInterval: chart.whole ? 1 : undefined,
      axisLabel: {
        color: QUIET,
        fontSize: small ? 10 : 11,
        formatter: (value: number) => words.tick(value) + (unit && !heads ? `\u00a0${unit}` : ''),
      },
      name: heads ? unit : '',
      nameTextStyle: { color: QUIET, fontSize: 11 },
      splitLine: { lineStyle: { color: LINE } },
    };
  };
  const left = {
    ...valueAxis(chart.unit),
    nameTextStyle: { color: QUIET, fontSize: 11, align: 'left' as const },
    scale: measured,
    // Room for the words under the lowest limit.
    boundaryGap: measured ? (['10%', 0] as [string, number]) : undefined,
    dataMin: Math.min(...levels),
    dataMax: Math.max(...levels),
  };
  const right = {
    ...valueAxis(chart.rightUnit),
    nameTextStyle: { color: QUIET, fontSize: 11, align: 'right' as const },
    alignTicks: true,
    splitLine: { show: false },
  };
  // Room for the value over the highest bar and beside the last point.
  const top = 20 + uprightValues(chart, ground);
  const beside = chart.kind === 'bar' ? 12 : Math.max(12, longestValue(chart, words) / 2);
  return {
    grid: { left: 4, right: twoSided ? 4 : beside, top: left.name || right.name ? top + 14 : top, bottom: 4 },
    xAxis: chart.timed ? timeAxis(chart, ground) : categoryAxis(chart, ground, twoSided),
    yAxis: twoSided ? [left, right] : left,
    series: [...series(chart, ground), limitLines(chart, ground)],
  };
}

/** How far along the axis each place lies, and its number. Without its time a place can't be shown. */
export function along({ places, timed }: Chart): [at: number, index: number][] {
  if (!timed) return places.map((_, index) => [index, index]);
  return places
    .map((time, index): [number, number] => [moment(time), index])
    .filter(([at]) => !Number.isNaN(at))
    .sort(([one], [other]) => one - other);
}

function timeAxis(chart: Chart, { words, width }: Ground) {
  const moments = along(chart);
  const ends = [moments[0]?.[0] ?? 0, moments.at(-1)?.[0] ?? 0];
  const span = ends[1] - ends[0];
  // Over several days the hours say nothing.
  const inDays = !span || span >= 1.5 * DAY;
  const inYears = span > 300 * DAY;
  const isNewYear = (at: number) => new Date(at).toJSON().slice(5, 10) === '01-01';
  // A small chart has no room for a row of round times: it tells when it begins and ends.
  const small = {
    customValues: ends,
    alignMaxLabel: 'right' as const,
    formatter: (at: number) => words.moment(span && inDays ? at - (at % DAY) : at, inYears),
  };
  return {
    type: 'time' as const,
    splitNumber: Math.max(2, Math.round(width / 90)),
    minInterval: inDays ? DAY : undefined,
    axisLine: { lineStyle: { color: QUIET } },
    axisTick: { show: false },
    axisLabel: {
      color: QUIET,
      fontSize: width < 240 ? 10 : 11,
      lineHeight: 14,
      hideOverlap: true,
      formatter: (at: number) => words.moment(at, inYears && isNewYear(at)),
      ...(width < 240 && small),
    },
  };
}

function categoryAxis(chart: Chart, { width, words }: Ground, twoSided: boolean) {
  const { places, kind } = chart;
  const names = places.map((place) => words.place(chart, place));
  return {
    type: 'category' as const,
    data: names,
    boundaryGap: kind === 'bar' || names.length < 2,
    axisLine: { lineStyle: { color: QUIET } },
    axisTick: { show: false },
    axisLabel: { color: QUIET, fontSize: 11, ...placeLabels(names, width - (twoSided ? 90 : 50)) },
  };
}

/** Labels stand upright in up to three lines while their words fit; else they lean, and some make room for others. */
export function placeLabels(names: string[], width: number) {
  const room = width / names.length;
  const longest = (texts: string[]) => texts.reduce((most, { length }) => Math.max(most, length), 0) * LETTER;
  if (longest(names.flatMap((name) => name.split(/\s+/))) < room && longest(names) < room * 2.5)
    return { interval: 0, width: room + 4, overflow: 'break' as const, lineHeight: 13 };
  return { interval: Math.ceil(16 / room) - 1, rotate: 45, width: 90, overflow: 'truncate' as const };
}

type Point = [at: number, value: number | null, index: number];

/**
 * Of more points than a phone has room for, the lowest and the highest of each small stretch: the line looks the same,
 * follows the finger, and hides no peak.
 */
export function thinned(points: Point[], most: number): Point[] {
  if (points.length <= most) return points;
  const length = Math.ceil((2 * points.length) / most);
  return Array.from({ length: Math.ceil(points.length / length) }, (_, part) => {
    const stretch = points.slice(part * length, (part + 1) * length);
    const known = stretch.filter(([, value]) => value !== null).sort(([, one], [, other]) => one! - other!);
    const kept = known.length ? [known[0], known[known.length - 1]] : [stretch[0]];
    return [...new Set(kept)].sort(([one], [other]) => one - other);
  }).flat();
}

function series(chart: Chart, { dark, words, width }: Ground): SeriesOption[] {
  const { kind, places, stacked, labelled } = chart;
  const order = along(chart);
  const upright = uprightValues(chart, { words, width }) > 0;
  return chart.series.map(({ name, values, right }, number) => {
    const color = colourOf(number, dark);
    const points = order.map(([at, index]): Point => [at, toNumber(values[index]), index]);
    const common = {
      name,
      yAxisIndex: right ? 1 : 0,
      itemStyle: { color },
      label: {
        show: !!labelled,
        ...READABLE,
        formatter: ({ data }: { data: unknown }) => words.value((data as Point)[1]),
      },
      labelLayout: { hideOverlap: true },
    };
    if (kind === 'bar') {
      return {
        ...common,
        type: 'bar',
        data: points,
        stack: stacked ? 'all' : undefined,
        barMaxWidth: 48,
        barCategoryGap: '30%',
        barGap: '8%',
        itemStyle: { color, borderRadius: stacked ? 0 : [3, 3, 0, 0] },
        emphasis: { disabled: true },
        label: stacked
          ? { show: labelled, position: 'inside', fontSize: 11, formatter: common.label.formatter }
          : { ...common.label, position: 'top', ...(upright && UPRIGHT) },
      } as SeriesOption;
    }
    return {
      ...common,
      type: 'line',
      data: thinned(points, width * 2),
      connectNulls: chart.bridged,
      lineStyle: { width: places.length < width ? 2 : 1.5, color },
      areaStyle: kind === 'area' ? { opacity: 0.2 } : undefined,
      symbol: 'circle',
      symbolSize: places.length < width / 12 ? 7 : 4,
      showSymbol: places.length < width / 6,
      emphasis: { scale: 1.5 },
    };
  });
}

/** The width of the longest value that is written into the chart. */
function longestValue({ series, labelled }: Chart, words: ChartWords, unit?: string): number {
  if (!labelled) return 0;
  const lengths = series.flatMap(({ values }) => values.map((value) => words.value(value, unit).length));
  return Math.max(0, ...lengths) * LETTER;
}

/** The height of values that are wider than their bars and so stand upright on them; 0 when they lie. */
function uprightValues(chart: Chart, { words, width }: Pick<Ground, 'words' | 'width'>): number {
  if (chart.kind !== 'bar' || chart.stacked) return 0;
  const barWidth = (0.7 * (width - 60)) / chart.places.length / chart.series.length;
  const written = longestValue(chart, words);
  return written > barWidth + 6 ? written - 8 : 0;
}

function limitLines(chart: Chart, { words, width }: Ground): SeriesOption {
  return {
    type: 'line',
    data: [],
    z: 4,
    markLine: {
      silent: true,
      symbol: 'none',
      animation: false,
      data: limitsOf(chart).map(({ value, kind }, index) => ({
        yAxis: value,
        lineStyle: { color: LIMITS[kind], width: 1, type: kind === 'goal' ? 'dashed' : 'solid' },
        label: {
          // The warning is often close below the alarm: their words stand on either side.
          position: index % 2 ? 'insideStartBottom' : 'insideStartTop',
          ...READABLE,
          // A legend names them instead, and a small chart needs its room for the line.
          show: !chart.legend && width >= 240,
          formatter: `${words.limit(kind)} ${words.value(value, chart.unit)}`,
        },
      })),
    },
  };
}

/** All values of one place. Built of nodes, since the server's texts are no markup. */
function tooltip(chart: Chart, { dark, words }: Ground, index: number): HTMLElement {
  const box = document.createElement('div');
  box.className = 'tip';
  const line = (colour: string, name: string, value: string) => {
    const row = box.appendChild(document.createElement('p'));
    row.appendChild(document.createElement('i')).style.background = colour;
    row.appendChild(document.createElement('span')).textContent = name;
    row.appendChild(document.createElement('b')).textContent = value;
  };
  const place = words.place(chart, chart.places[index]);
  if (isRound(chart)) {
    line(colourOf(index, dark), place, words.value(chart.series[0].values[index], chart.unit));
    return box;
  }
  box.appendChild(document.createElement('h6')).textContent = place;
  chart.series.forEach(({ name, values, right }, number) => {
    const value = words.value(values[index], right ? chart.rightUnit : chart.unit);
    if (value) line(colourOf(number, dark), name, value);
  });
  return box;
}
