import { A, found, M, need, page, Whole, type Area } from '../core/api';
import { findOrder, findTask } from './access';
import { workOrders } from './data';
import { historyReply, listRow, printedPage, taskResult } from './replies';
import { byRank, countSegments, filtered, inSegment, openOrders } from './selection';

export const lists: Area = (api) => {
  api.get(`${M}/maintenance/work_orders`, ({ world, user, query }) => {
    const kind = query['page_type'];
    const orders = filtered(openOrders(world, user, kind), query).filter(
      ({ employees, responsible }) =>
        (query['not_allocated'] !== '1' || !employees.length) && (query['only_resp'] !== '1' || responsible === user),
    );
    // The newest that one has created oneself, else the most urgent first. The list to confirm has no segments.
    orders.sort(kind === 'i_created' ? (one, other) => other.wo_id - one.wo_id : byRank);
    const shown = kind === 'confirm' ? orders : inSegment(world, orders, query['list_type']);
    return {
      items: page(shown.map(listRow), query, ['id', 'name', 'asset']),
      ...(query['get_indicators'] && { indicators: countSegments(world, orders) }),
    };
  });

  api.get(`${M}/maintenance/history`, ({ world, user, query }) => {
    need(user, 9);
    const closed = workOrders(world).filter(({ wo_status }) => wo_status > 7);
    closed.sort((one, other) => other.wo_finish_time.localeCompare(one.wo_finish_time));
    return { items: page(filtered(closed, query).map(listRow), query, ['id', 'name', 'asset']) };
  });
  api.get(`${M}/maintenance/history/:id`, ({ world, user, params }) =>
    historyReply(world, user, findOrder(world, params['id'])),
  );
  // The app doesn't know the work order here and names any.
  api.get(`${A}/maintenance/history/:any/tasks/:task`, ({ world, params }) => ({
    item: taskResult(findTask(world, params['task']).task),
  }));

  api.get(
    `${A}/print/work_order/:id`,
    ({ world, params }) => new Whole({ content: printedPage(findOrder(world, params['id'])) }),
  );

  api.get(`${M}/admin/employees/:code/work_orders`, ({ world, params }) => {
    const person = found(world.people.find(({ code }) => code === params['code']));
    const allocations = workOrders(world)
      .filter(({ wo_status }) => wo_status < 6)
      .flatMap(({ wo_id, wo_name, wo_status, employees }) =>
        employees
          .filter((line) => line.person === person)
          .map(({ wo_allocated_time, wo_allocated_hour }) => ({
            wo_id,
            wo_name,
            wo_status,
            wo_allocated_time,
            wo_allocated_hour: wo_allocated_hour ?? '',
          })),
      );
    const dayOf = ({ wo_allocated_time }: { wo_allocated_time: string }) => wo_allocated_time.slice(0, 10);
    const days = [...new Set(allocations.map(dayOf))].sort();
    return { items: days.map((date) => ({ date, wos: allocations.filter((line) => dayOf(line) === date) })) };
  });
};
