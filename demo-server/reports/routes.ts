import { found, M, need, page, refuse, type Area } from '../core/api';
import type { World } from '../plant/world';
import { workOrders } from '../work-orders/data';
import { dayOf, REPORTS, type Range } from './queries';

/** Orders of the time and of the place, with all places within it. */
function ordersOf(world: World, { start_date, end_date, location_id }: Record<string, string>) {
  const all = location_id === '0';
  const place = world.locations.find(({ id }) => id === Number(location_id));
  if (!all && !place) throw refuse(404, 'No such location');
  const held = new Set(
    world.locations.filter(({ lft, rgt }) => all || (lft >= place!.lft && rgt <= place!.rgt)).map(({ id }) => id),
  );
  return workOrders(world).filter(
    (order) => dayOf(order) >= start_date! && dayOf(order) <= end_date! && held.has(order.asset.location_id),
  );
}

function rangeOf({ start_date = '', end_date = '' }: Record<string, string>): Range {
  const isDate = /^\d{4}-\d\d-\d\d$/;
  if (!isDate.test(start_date) || !isDate.test(end_date)) throw refuse(400, 'The dates are missing');
  return { start_date, end_date };
}

export const reports: Area = (api) => {
  const path = `${M}/reports/customized`;

  api.get(path, ({ world, user, query }) => {
    need(user, 41);
    const rows = REPORTS.map(({ name, days }, at) => ({
      report_id: at + 1,
      report_name: name,
      start_date: world.day(-days),
      end_date: world.day(),
    }));
    return { items: page(rows, query, ['report_name']) };
  });

  /** A query's number holds its report and its place there. */
  const idOf = (report: number, at: number) => report * 100 + at;

  api.get(`${path}/:id`, ({ world, user, params, query }) => {
    need(user, 41);
    const report = Number(params['id']);
    const { queries } = found(REPORTS[report - 1]);
    const range = rangeOf(query);
    const orders = ordersOf(world, query);
    return {
      items: queries.map(({ run, holds, ...definition }, at) => ({
        report: {
          query_remark: null,
          query_objective: null,
          ...definition,
          query_id: idOf(report, at),
          has_details: holds ? 1 : 0,
        },
        ...run(orders, range, world),
      })),
    };
  });

  api.get(`${path}/0/details/:id`, ({ world, user, params, query }) => {
    need(user, 41);
    for (const key of ['xkey', 'row', 'row2', 'col', 'cell'])
      if (!(key in query)) throw refuse(400, `${key} is missing`);
    rangeOf(query);
    const id = Number(params['id']);
    const { holds } = found(REPORTS[Math.floor(id / 100) - 1]?.queries[id % 100]);
    const tap = { xkey: query['xkey']!, row: query['row']!, col: query['col']! };
    const orders = ordersOf(world, query).filter((order) => found(holds)(order, tap));
    return {
      item: {
        theader: ['Work order', 'Asset', 'Type', 'Date'],
        table_data: orders.map((order) => [
          `${order.wo_id} ${order.wo_name}`,
          `${order.asset.code} ${order.asset.name}`,
          order.type.name,
          dayOf(order),
        ]),
        report: { query_table: 'wo' },
      },
    };
  });

  api.get(`${M}/maintenance/work_orders/:id/status`, ({ world, params }) => ({
    wo_status: found(workOrders(world).find(({ wo_id }) => wo_id === Number(params['id']))).wo_status,
  }));
};
