import { reportChart, ReportQuery } from './report-chart';

const query = (query_type: string, data: ReportQuery['data'], more: Partial<ReportQuery['report']> = {}) =>
  reportChart(
    {
      report: { query_type, query_name: 'Costs', query_id: 7, has_details: '1', ...more },
      data,
      theader: ['xkey', 'C'],
    },
    '2026-03-01',
  );

const rows = (count: number) => Array.from({ length: count }, (_, at) => ({ xkey: `W${at}`, A: at }));

describe('A query of a report', () => {
  it('has its years before its other series, and only those of the first row', () => {
    const { chart } = query('bar', [
      { xkey: 'Hall', Target: 5, 2021: '4', 2020: null },
      { xkey: 'Yard', Target: 6, 2021: 3, 2020: 2, Late: 1 },
    ]);
    expect(chart!.series).toEqual([
      { name: '2020', values: [null, 2], right: false },
      { name: '2021', values: ['4', 3], right: false },
      { name: 'Target', values: [5, 6], right: false },
    ]);
  });

  it.each([
    ['ltime', 'line', true, false],
    ['bar', 'bar', false, false],
    ['bar_s', 'bar', false, true],
    ['area', 'area', false, false],
    ['pie', 'pie', false, false],
    ['donut', 'donut', false, false],
    ['spider', 'line', false, false],
  ])('of the type %s is drawn as %s', (type, kind, timed, stacked) => {
    expect(query(type, rows(2)).chart).toMatchObject({ kind, timed, stacked });
  });

  it('names the slices of a pie by their labels', () => {
    const { chart, table_data } = query('pie', [
      { label: 'Repair', value: 3 },
      { label: 'Test', value: '2' },
    ]);
    expect([chart!.places, chart!.series[0].values]).toEqual([
      ['Repair', 'Test'],
      [3, '2'],
    ]);
    expect(table_data).toEqual([
      ['Repair', 3],
      ['Test', '2'],
    ]);
  });

  it('without rows keeps its axes and series', () => {
    expect(query('bar', []).chart).toMatchObject({ places: ['2026-03-01'], series: [{ name: 'C', values: [] }] });
    const report = { query_type: 'line', query_name: '', query_id: 1, has_details: 0 };
    expect(reportChart({ report, data: [], theader: null }, '2026-03-01').chart!.series[0].name).toBe('NA');
    expect(query('pie', []).chart!.places).toEqual([]);
    const table = query('table', []);
    expect([table.chart, table.table_data, table.failed]).toEqual([undefined, [], false]);
  });

  it('that has failed says so', () => {
    const { query_name, chart, failed } = query('bar', null);
    expect([query_name, chart, failed]).toEqual(['Costs', undefined, true]);
  });

  it.each([
    [12, undefined, [false]],
    [13, null, [false]],
    [12, '1', [true]],
  ])('with %i rows and %s series on the right', (count, query_nb_right_y, right) => {
    const { chart } = query('line', rows(count), { query_nb_right_y });
    expect(chart!.labelled).toBe(count <= 12);
    expect(chart!.series.map((series) => series.right)).toEqual(right);
  });
});
