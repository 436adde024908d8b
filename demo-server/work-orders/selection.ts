import type { Person } from '../plant/people';
import { NO_TIME, type World } from '../plant/world';
import { workOrders } from './data';
import type { WorkOrder } from './record';

/** The workflow that lets a person confirm work of this family. */
export const CONFIRMS: Record<string, number> = { CORR: 10, PREV: 9, IMP: 21 };

const KINDS: Record<string, (order: WorkOrder, user: Person) => boolean> = {
  i_created: ({ creator }, user) => creator === user,
  execute: ({ employees, wo_status }, user) => wo_status < 6 && employees.some(({ person }) => person === user),
  responsible: ({ responsible }, user) => responsible === user,
  confirm: ({ type, wo_status }, user) => wo_status === 6 && !!user.workflows[CONFIRMS[type.family]!],
};

const SEGMENTS = ['backlog', 'delayed', 'today', 'later'] as const;

const segmentOf = (world: World, { wo_schedule_time }: WorkOrder): (typeof SEGMENTS)[number] => {
  if (wo_schedule_time === NO_TIME) return 'backlog';
  const [day, today] = [wo_schedule_time.slice(0, 10), world.day()];
  return day === today ? 'today' : day < today ? 'delayed' : 'later';
};

/** What is still to do first, then urgent ones, then by schedule; those without a schedule last. */
const rank = ({ priority, wo_schedule_time, wo_status }: WorkOrder) =>
  `${wo_status > 5 ? 1 : 0}${priority.code}${wo_schedule_time === NO_TIME ? '9' : wo_schedule_time}`;

export const byRank = (one: WorkOrder, other: WorkOrder): number => rank(one).localeCompare(rank(other));

type Filtered = Pick<WorkOrder, 'type' | 'priority' | 'speciality' | 'wo_status'>;

/** Those that pass the filters which all lists of work orders and plans send. */
export function filtered<Row extends Filtered>(orders: Row[], query: Record<string, string>): Row[] {
  const passes = (name: string, value: string | number) =>
    !query[name] || query[name].split(',').includes(String(value));
  return orders.filter(
    ({ type, priority, speciality, wo_status }) =>
      passes('type_type', type.family) &&
      passes('types', type.code) &&
      passes('priorities', priority.code) &&
      passes('specialities', speciality.code) &&
      passes('status', wo_status),
  );
}

export const openOrders = (world: World, user: Person, kind = 'all'): WorkOrder[] =>
  workOrders(world).filter((order) => order.wo_status < 8 && (KINDS[kind]?.(order, user) ?? true));

export const inSegment = (world: World, orders: WorkOrder[], segment?: string): WorkOrder[] =>
  SEGMENTS.some((known) => known === segment) ? orders.filter((order) => segmentOf(world, order) === segment) : orders;

export const countSegments = (world: World, orders: WorkOrder[]): Record<string, number> =>
  Object.fromEntries([...SEGMENTS, 'all'].map((segment) => [segment, inSegment(world, orders, segment).length]));

/** For the home tiles. */
export function countOrders(world: World, user: Person) {
  const count = (kind: string) => openOrders(world, user, kind).length;
  const due = (kind: string) => {
    const { delayed, today } = countSegments(world, openOrders(world, user, kind));
    return delayed! + today!;
  };
  return {
    nb_wo: count('all'),
    nb_wo_to_do: due('all'),
    nb_created: count('i_created'),
    nb_resp: count('responsible'),
    nb_resp_to_do: due('responsible'),
    nb_execute: due('execute'),
    nb_execute_total: count('execute'),
    nb_confirm: count('confirm'),
  };
}

/** The open ones among them, as the record that they belong to lists them. */
export const openLinks = (orders: WorkOrder[]) =>
  orders
    .filter(({ wo_status }) => wo_status < 8)
    .map(({ wo_id, wo_name, wo_status, wo_schedule_time }) => ({
      id: wo_id,
      name: wo_name,
      status: wo_status,
      time: wo_schedule_time,
    }));
