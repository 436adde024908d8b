import type { EChartsType } from 'echarts/core';
import { Chart, ChartTap, isRound, toNumber } from './chart';
import { along } from './chart-options';

/** What a thumb means that has hit no point or bar: the nearest value of the column that it is in. */
export function tapAt(drawing: EChartsType, chart: Chart, x: number, y: number): ChartTap | undefined {
  if (isRound(chart)) return undefined;
  // The place's label below the axis belongs to its column too, and the outermost points to a thumb beside them.
  const middle = drawing.getHeight() / 2;
  if (![x - 22, x, x + 22].some((near) => drawing.containPixel({ gridIndex: 0 }, [near, middle]))) return undefined;
  const [across] = drawing.convertFromPixel({ gridIndex: 0 }, [x, y]);
  const [at, index] = closest(along(chart), ([place]) => Math.abs(place - across)) ?? [];
  if (at === undefined || index === undefined) return undefined;
  const found = closest(
    chart.series.flatMap(({ values }, series) => {
      const value = toNumber(values[index]);
      if (value === null) return [];
      return [{ series, away: Math.abs(drawing.convertToPixel({ seriesIndex: series }, [at, value])[1] - y) }];
    }),
    ({ away }) => away,
  );
  return found && { series: found.series, index };
}

function closest<Item>(items: Item[], distance: (item: Item) => number): Item | undefined {
  return items.reduce<Item | undefined>(
    (best, item) => (best === undefined || distance(item) < distance(best) ? item : best),
    undefined,
  );
}
