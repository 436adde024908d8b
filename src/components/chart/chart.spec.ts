import type { LineSeriesOption, PieSeriesOption } from 'echarts';
import { TestBed } from '@angular/core/testing';
import { textOf } from '../../testing/render-page';
import { Chart, colourOf, limitsOf, toNumber } from './chart';
import { along, chartOptions, placeLabels, thinned } from './chart-options';
import { ChartWords, moment } from './chart-words';
import { DataChart } from './data-chart';

const words = new ChartWords(
  'de',
  (time) => `(${time})`,
  (key) => key,
);
const ground = { width: 330, height: 300, font: '', dark: false, words };
const temperature: Chart = {
  kind: 'line',
  name: 'Bearing',
  timed: true,
  places: ['2026-03-02 08:00:00', '0000-00-00 00:00:00', '2026-03-01 08:00:00', 'Line 3'],
  series: [{ name: 'Value', values: ['61.5', 7, null, 8] }],
  limits: [
    { value: null, kind: 'alarm' },
    { value: '80', kind: 'warning' },
    { value: 0, kind: 'goal' },
  ],
  unit: '°C',
};

it('reads numbers that come as text, and takes nothing for nothing, never for 0', () => {
  const figures = ['12.5', ' 7 ', 0, '0', '', ' ', null, undefined, 'n/a', Infinity];
  expect(figures.map(toNumber)).toEqual([12.5, 7, 0, 0, null, null, null, null, null, null]);
  expect(limitsOf(temperature)).toEqual([
    { value: 80, kind: 'warning' },
    { value: 0, kind: 'goal' },
  ]);
});

it('begins the colours anew after the twelfth', () => {
  expect(colourOf(12)).toBe(colourOf(0));
  expect(colourOf(5, true)).toBe('#f76666');
});

it('keeps the wall clock of every form of time, in the order of time', () => {
  const times = ['2024', '2024-03', '2024-03-05', '2026-03-29 02:30:00'].map((time) => new Date(moment(time)).toJSON());
  expect(times.map((time) => time.slice(0, 16))).toEqual([
    ...['2024-01-01T00:00', '2024-03-01T00:00', '2024-03-05T00:00', '2026-03-29T02:30'],
  ]);
  expect(along(temperature).map(([, index]) => index)).toEqual([2, 0]);
});

it('thins a long line without losing a peak or the order', () => {
  const points = Array.from({ length: 5000 }, (_, at): [number, number | null, number] => [at, at % 3 ? 5 : null, at]);
  points[1234][1] = 99;
  points[4321][1] = -99;
  const kept = thinned(points, 700);
  expect(kept.length).toBeLessThanOrEqual(700);
  expect(kept).toContain(points[1234]);
  expect(kept).toContain(points[4321]);
  expect(kept.map(([at]) => at)).toEqual(kept.map(([at]) => at).sort((one, other) => one - other));
});

it('lets labels lean when a word of them would break', () => {
  expect(placeLabels(['Mechanik', 'Mess- und Regeltechnik'], 280)).toMatchObject({ interval: 0, overflow: 'break' });
  expect(placeLabels(Array(6).fill('Druckluftkompressor'), 280)).toMatchObject({ interval: 0, rotate: 45 });
  expect(placeLabels(Array(30).fill('2026-03-01'), 280)).toMatchObject({ interval: 1, rotate: 45 });
});

it('measures all on one axis when no series is left for the other', () => {
  const series = ['A', 'B'].map((name) => ({ name, values: [1], right: true }));
  const drawn = (chart: Partial<Chart>) =>
    chartOptions({ kind: 'line', name: '', places: ['x'], series, ...chart }, ground);
  expect(drawn({}).yAxis).not.toBeInstanceOf(Array);
  const two = drawn({ series: [{ ...series[0], right: false }, series[1]] });
  expect(two.yAxis).toHaveLength(2);
  expect((two.series as LineSeriesOption[]).map(({ yAxisIndex }) => yAxisIndex)).toEqual([0, 1, undefined]);
});

it('leaves room for the longest value beside a pie', () => {
  const radius = (value: number, width: number) => {
    const places = ['Gas', 'Oil'];
    const pie: Chart = {
      ...{ kind: 'pie', name: '', labelled: true, unit: 'EUR', places },
      series: [{ name: '', values: [value, 1] }],
    };
    const { series } = chartOptions(pie, { ...ground, width });
    return ((series as PieSeriesOption).radius as number[])[1];
  };
  expect(radius(5, 360)).toBe(114);
  // "12.345,5 EUR" is about 80 px wide.
  expect(radius(12345.5, 330)).toBeLessThan(330 / 2 - 80);
});

it('tells of a small chart when it begins and ends', () => {
  const labels = (...places: string[]) => {
    const chart: Chart = { kind: 'line', name: '', timed: true, places, series: [{ name: '', values: [1, 2] }] };
    const { axisLabel } = chartOptions(chart, { ...ground, width: 160 }).xAxis as {
      axisLabel: { customValues: number[]; formatter: (at: number) => string };
    };
    return axisLabel.customValues.map(axisLabel.formatter);
  };
  expect(labels('2026-03-04 08:30', '2026-03-01 14:10')).toEqual(['01. März', '04. März']);
  expect(labels('2026-03-01 08:30', '2026-03-01 14:10')).toEqual(['8:30', '14:10']);
  expect(labels('2024-03-01 08:30', '2026-03-01 14:10')).toEqual(['01. März\n2024', '01. März\n2026']);
});

it('draws a measured value between its limits, and a goal from zero', () => {
  const axis = (limits: Chart['limits']) => chartOptions({ ...temperature, limits }, ground).yAxis;
  expect(axis([650, 770].map((value) => ({ value, kind: 'alarm' })))).toMatchObject({ dataMin: 650, dataMax: 770 });
  expect(axis([{ value: 650, kind: 'goal' }])).toMatchObject({ scale: false, dataMin: 0, dataMax: 650 });
});

it('tells its figures to those who see no drawing, the last ones of a long series', () => {
  const fixture = TestBed.createComponent(DataChart);
  fixture.componentRef.setInput('chart', temperature);
  expect(textOf(fixture)).toContain('61.5 °C');
  expect(textOf(fixture)).toContain('LIMIT_WARNING80 °C');
  const places = Array.from({ length: 5000 }, (_, index) => `P${index}`);
  fixture.componentRef.setInput('chart', {
    kind: 'bar',
    name: 'Parts',
    places,
    series: [{ name: 'N', values: places.map((_, index) => index) }],
  });
  expect(textOf(fixture)).toContain('Parts (100 / 5000)');
  expect(fixture.nativeElement.querySelectorAll('tr')).toHaveLength(101);
  expect(textOf(fixture)).toContain('P49994,999');
});
