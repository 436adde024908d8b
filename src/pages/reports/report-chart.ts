import type { Chart } from '../../components/chart/chart';

export type Cell = string | number | null | undefined;
type ChartRow = Record<string, Cell>;
export type TableRow = Cell[];

/** A query of a report as the site has defined it, with what it has found. */
export interface ReportQuery {
  report: {
    /** "ltime", "bar", "area", "bar_s", "pie", "donut" or "table"; any other is a line. */
    query_type?: string;
    query_name: string;
    query_remark?: string | null;
    query_id: number;
    has_details: number | string;
    query_objective?: number | string | null;
    query_nb_right_y?: number | string | null;
    query_unit?: string;
    query_unit2?: string;
  };
  /** Named values for a chart, cells for a table; no list at all when the query has failed. */
  data: ChartRow[] | TableRow[] | null;
  theader: string[] | null;
}

/** A query as the report shows it. */
export interface ReportChart {
  query_name: string;
  query_remark: string;
  query_id: number;
  has_details: boolean;
  /** None for a table, and for a query that has failed. */
  chart?: Chart;
  theader: string[];
  table_data: TableRow[];
  failed: boolean;
}

const KINDS: Record<string, Chart['kind']> = {
  area: 'area',
  bar: 'bar',
  bar_s: 'bar',
  pie: 'pie',
  donut: 'donut',
};

/** With more rows, the values beside their points would cover one another. */
const MOST_LABELLED = 12;

export function reportChart({ report, data, theader }: ReportQuery, startDate: string): ReportChart {
  const { query_type = '', query_name, query_id } = report;
  const shown = {
    query_name,
    query_id,
    query_remark: report.query_remark ?? '',
    has_details: Number(report.has_details) === 1,
    theader: theader ?? [],
    table_data: [],
    failed: !Array.isArray(data),
  };
  if (!Array.isArray(data)) return shown;
  if (query_type === 'table') return { ...shown, table_data: data as TableRow[] };
  const chart: Chart = {
    kind: KINDS[query_type] ?? 'line',
    name: query_name,
    timed: query_type === 'ltime',
    stacked: query_type === 'bar_s',
    labelled: data.length <= MOST_LABELLED,
    legend: true,
    whole: true,
    unit: report.query_unit,
    rightUnit: report.query_unit2,
    limits: [{ value: report.query_objective, kind: 'goal' }],
    ...figures(data as ChartRow[], report, shown.theader, startDate),
  };
  return {
    ...shown,
    chart,
    // The only column of a pie would repeat the query's name.
    theader: ['', ...chart.series.map(({ name }) => (name === query_name ? '' : name))],
    table_data: data.map((_, at) => [chart.places[at], ...chart.series.map(({ values }) => values[at])]),
  };
}

function figures(
  rows: ChartRow[],
  { query_type, query_name, query_nb_right_y }: ReportQuery['report'],
  theader: string[],
  startDate: string,
): Pick<Chart, 'places' | 'series'> {
  if (query_type === 'pie' || query_type === 'donut') {
    return {
      places: rows.map(({ label }) => label ?? ''),
      series: [{ name: query_name, values: rows.map(({ value }) => value) }],
    };
  }
  // Years come before the other names, whatever their order in the row: so do the members of every object.
  const keys = (rows.length ? Object.keys(rows[0]) : theader).filter((key) => key !== 'xkey');
  // Without a row the chart still shows its axes and what it would hold.
  const names = rows.length || keys.length ? keys : ['NA'];
  const firstRight = names.length - (Number(query_nb_right_y) || 0);
  return {
    places: rows.length ? rows.map(({ xkey }) => xkey ?? '') : [startDate],
    series: names.map((name, at) => ({ name, values: rows.map((row) => row[name]), right: at >= firstRight })),
  };
}
