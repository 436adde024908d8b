import { found, need, refuse, type Call } from '../core/api';
import type { Person } from '../plant/people';
import { NO_TIME, type World } from '../plant/world';
import { workOrders } from './data';
import { FAILURE_CODES, type WorkOrder } from './record';
import { proceduresOf } from './replies';
import { SITE_RULES } from './register';

export const findOrder = (world: World, id: unknown): WorkOrder =>
  found(workOrders(world).find(({ wo_id }) => wo_id === Number(id)));

export const findTask = (world: World, id: unknown) => {
  const order = found(workOrders(world).find(({ tasks }) => tasks.some(({ wo_task_id }) => wo_task_id === Number(id))));
  return { order, task: order.tasks.find(({ wo_task_id }) => wo_task_id === Number(id))! };
};

export function refuseClosed({ wo_status, wo_id }: WorkOrder): void {
  if (wo_status > 7) throw refuse(409, `Work order ${wo_id} is closed.`);
}

/** The work order of the path, for somebody who may work on it; its requester may when it comes to confirming. */
export function writable({ world, user, params }: Call<unknown>): WorkOrder {
  const order = findOrder(world, params['id']);
  if (order.requester !== user) need(user, 42, 2);
  refuseClosed(order);
  return order;
}

/** Work permits and signatures that the place demands. */
export function refuseUnauthorized({ permits, asset, authorization }: WorkOrder, status: number): void {
  const demanded = status === 5 ? SITE_RULES[asset.code]?.authorisation : undefined;
  if (
    permits.some(({ permit_status }) => [0, 1, 2, 5].includes(permit_status)) ||
    (demanded === 3 && !permits.some(({ permit_status }) => permit_status === 6)) ||
    (demanded === 2 && !authorization.uploader)
  ) {
    throw refuse(403, 'NOT_AUTHORIZED_YET');
  }
}

/** Sent again because a reply was lost, a change changes nothing. */
export function setStatus(order: WorkOrder, status: number, time: string): void {
  if (order.wo_status === status) return;
  if (status === 5) order[order.wo_start_time === NO_TIME ? 'wo_start_time' : 'wo_last_start_time'] = time;
  if (status === 6 && order.wo_finish_time === NO_TIME) order.wo_finish_time = time;
  order.wo_status = status;
}

/** Procedures to offer once the work is finished. */
export const offered = ({ asset }: WorkOrder) => proceduresOf(asset.code, 1).map(({ code }) => code);

/** An empty id clears the code. */
export function setFailureCode(order: WorkOrder, level: keyof typeof FAILURE_CODES, id: unknown): void {
  const entry = Number(id) ? found(FAILURE_CODES[level].find((code) => code.id === Number(id))) : undefined;
  order[`${level}_code`] = entry?.code ?? null;
  order[`${level}_name`] = entry?.name ?? null;
}

export const isFailureLevel = (level: string): level is keyof typeof FAILURE_CODES => level in FAILURE_CODES;

export const personOf = ({ people }: World, id: unknown): Person | undefined =>
  people.find((person) => person.id === Number(id));

export const announce = (push: Call<unknown>['push'], to: Person, { wo_id, wo_name }: WorkOrder): boolean =>
  push(to, { type: 'wo', alert: `New work order: ${wo_name}`, id: wo_id });
