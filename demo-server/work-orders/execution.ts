import { A, found, M, need, needWorkflow, refuse, Whole, type Call, type Area } from '../core/api';
import { NO_TIME } from '../plant/world';
import { projectOrders } from '../projects/data';
import { clock } from '../core/clock';
import {
  announce,
  findOrder,
  isFailureLevel,
  offered,
  personOf,
  refuseClosed,
  refuseUnauthorized,
  setFailureCode,
  setStatus,
  writable,
} from './access';
import { workOrders } from './data';
import { createOrder, PRIORITIES, TYPES, type WorkOrder } from './record';
import { bundle, feedbackEntry } from './replies';
import { CONFIRMS } from './selection';

type Input = Record<string, unknown>;

const TIMES = [
  'wo_failure_time',
  'wo_schedule_time',
  'wo_target_time',
  'wo_start_time',
  'wo_last_start_time',
  'wo_finish_time',
] as const;

const TEXTS = ['wo_name', 'wo_description', 'wo_feedback', 'wo_downtime', 'wo_prod_losses', 'wo_cost_center'] as const;

/** Fields that the execution screen writes one by one. */
const SINGLE = /^(wo_(downtime|prod_losses|ff_\d|impact_function|error_message_id|\w+_comment))$/;

const byId = <T extends { id: number }>(rows: T[], id: unknown): T => found(rows.find((row) => row.id === Number(id)));

/** What a form sends of a work order; members that it doesn't hold stay as they are. */
function take({ world, user, push }: Call<unknown>, order: WorkOrder, input: Input): void {
  for (const name of TIMES) if (name in input) order[name] = clock(input[name]);
  for (const name of TEXTS) if (name in input) order[name] = String(input[name] ?? '');
  if ('wo_type_id' in input) order.type = byId(TYPES, input['wo_type_id']);
  if ('wo_priority_id' in input) order.priority = byId(PRIORITIES, input['wo_priority_id']);
  if ('wo_speciality_id' in input) order.speciality = byId(world.specialities, input['wo_speciality_id']);
  if (input['wo_impact_function']) order.wo_impact_function = String(input['wo_impact_function']);
  if ('wo_status' in input) order.wo_status = Number(input['wo_status']);
  if ('wo_external_cost' in input) order.wo_external_cost = Number(input['wo_external_cost']);
  if ('wo_cost_center_id' in input) order.wo_cost_center_id = Number(input['wo_cost_center_id']) || null;
  if ('wo_responsible_id' in input) {
    const responsible = personOf(world, input['wo_responsible_id']);
    if (responsible && responsible !== order.responsible && responsible !== user) announce(push, responsible, order);
    if (responsible) order.responsible = responsible;
    else delete order.responsible;
  }
}

const CODES = {
  fm: 'wo_failure_mode_id',
  fmec: 'wo_failure_mechanism_subdivision_id',
  fc: 'wo_failure_cause_subdivision_id',
  ma: 'wo_maintenance_activity_id',
} as const;

/** What a device sends of a new work order. */
function takeNew(call: Call<unknown>, order: WorkOrder, input: Input): void {
  take(call, order, input);
  for (const [level, name] of Object.entries(CODES)) {
    if (name in input) setFailureCode(order, level as keyof typeof CODES, input[name]);
  }
}

export const execution: Area = (api) => {
  const orders = `${M}/maintenance/work_orders`;

  api.get(`${orders}/:id`, ({ world, user, params }) => new Whole(bundle(world, user, findOrder(world, params['id']))));

  api.post<Input>(orders, (call) => {
    const { world, user, body } = call;
    needWorkflow(user, 5);
    const asset = world.assets.find(({ code }) => code === body['asset_code']);
    if (!asset) throw refuse(400, `There is no asset ${String(body['asset_code'])}.`);
    if (!String(body['wo_name'] ?? '').trim()) throw refuse(400, 'The work order has no name.');
    const order = createOrder(world, {
      wo_name: '',
      asset,
      type: TYPES[0]!,
      priority: PRIORITIES[0]!,
      speciality: world.specialities[0]!,
      creator: user,
      ...(Number(body['wo_previous_wo_id']) && { previous: Number(body['wo_previous_wo_id']) }),
    });
    takeNew(call, order, body);
    workOrders(world).push(order);
    if (Number(body['wo_project_id'])) projectOrders(world).set(order.wo_id, Number(body['wo_project_id']));
    return { id: order.wo_id };
  });

  api.put<Input>(`${orders}/:id`, (call) => {
    need(call.user, 2, 2);
    take(call, writable(call), call.body);
  });

  api.put<{ status: number }>(`${M}/maintenance/work_orders_status/:id`, (call) => {
    const { world, user, body } = call;
    need(user, 42, 2);
    const order = writable(call);
    const status = Number(body.status);
    if (![1, 2, 4, 5, 6].includes(status)) throw refuse(400, `Status ${status} can't be set here.`);
    if (order.wo_status > 5) throw refuse(409, `Work order ${order.wo_id} is already finished.`);
    if (status === 6 && order.wo_status < 5) throw refuse(409, 'WO_NOT_STARTED');
    if (status > 4) refuseUnauthorized(order, status);
    const updated = world.time();
    setStatus(order, status, updated);
    return { updated, ...(status === 6 && { sops: offered(order) }) };
  });

  api.post<{ type: number; data_URI: string }>(`${orders}/:id/signature`, (call) => {
    const { world, user, body } = call;
    const order = writable(call);
    const updated = world.time();
    const employee = `${user.code} ${user.name}`;
    const signature = { uploader: employee, time: updated, base64: body.data_URI };
    if (Number(body.type) === 1) {
      order.authorization = signature;
      return { updated, employee };
    }
    refuseUnauthorized(order, 6);
    order.acceptance = signature;
    setStatus(order, 6, updated);
    return { updated, employee, sops: offered(order) };
  });

  api.put<{ feedback: string }>(`${M}/maintenance/work_orders_feedback/:id`, (call) => {
    writable(call).wo_feedback += feedbackEntry(call.user, call.world.time(), call.body.feedback);
  });

  api.patch<{ field: string; value: unknown }>(`${orders}/:id`, (call) => {
    const { world, body } = call;
    const order = writable(call);
    const value = String(body.value ?? '');
    if (body.field === 'asset_code') {
      const asset = world.assets.find(({ code }) => code === value);
      if (!asset) throw refuse(400, `There is no asset ${value}.`);
      order.asset = asset;
      return { rowCount: 1 };
    }
    if (!SINGLE.test(body.field) || !(body.field in order)) throw refuse(400, `${body.field} can't be changed.`);
    const changes = { [body.field]: body.field === 'wo_error_message_id' ? Number(value) : value };
    const rowCount = String(Reflect.get(order, body.field)) === value ? 0 : 1;
    Object.assign(order, changes);
    return { rowCount };
  });

  api.patch(`${orders}/:id/fa`, (call) => {
    const order = writable(call);
    for (const [name, id] of Object.entries(call.body)) {
      const level = name.replace(/_id$/, '');
      if (isFailureLevel(level)) setFailureCode(order, level, id);
    }
  });

  const confirm = (call: Call<Input>) => {
    const { world, user, body } = call;
    const order = findOrder(world, call.params['id']);
    refuseClosed(order);
    if (order.requester !== user) needWorkflow(user, CONFIRMS[order.type.family]!);
    if (order.wo_status < 6) throw refuse(409, `Work order ${order.wo_id} is not finished yet.`);
    const level = Number(body['wo_confirmation']);
    if (![1, 2, 3].includes(level)) throw refuse(400, 'The confirmation has no level.');
    const updated = world.time();
    if (body['wo_feedback']) order.wo_feedback += feedbackEntry(user, updated, String(body['wo_feedback']));
    for (const name of ['wo_downtime', 'wo_prod_losses'] as const) {
      if (body[name] != null) order[name] = String(body[name]);
    }
    Object.assign(order, {
      wo_status: 7,
      wo_confirmation: level,
      wo_confirmation_time: updated,
      wo_confirmor: user.name,
    });
    return { updated, user: user.name };
  };
  api.put<Input>(`${orders}/:id/confirmation`, (call) => new Whole(confirm(call)));

  /** Cancels, or confirms one of a batch. */
  api.patch<Input>(`${A}/maintenance/work_orders/:id`, (call) => {
    const { world, user, params, body } = call;
    if (body['field'] === 'wo_confirmation') return confirm(call);
    if (body['field'] !== 'wo_status' || Number(body['value']) !== 9) throw refuse(400, 'Nothing to change');
    needWorkflow(user, 6);
    const order = findOrder(world, params['id']);
    refuseClosed(order);
    order.wo_feedback += feedbackEntry(user, world.time(), String(body['description'] ?? ''));
    order.wo_status = 9;
    order.wo_finish_time = world.time();
    return { apiVersion: '1' };
  });

  api.delete(`${orders}/:id`, ({ world, user, params, query }) => {
    if (query['action'] !== 'archive') throw refuse(400, 'Work orders are archived, not deleted.');
    needWorkflow(user, 3);
    const order = findOrder(world, params['id']);
    refuseClosed(order);
    if (order.wo_status < 6) throw refuse(409, `Work order ${order.wo_id} is not finished yet.`);
    order.wo_status = 8;
  });

  const validated = (call: Call<unknown>) => {
    need(call.user, 2, 2);
    const order = writable(call);
    if (order.wo_status < 6) throw refuse(409, `Work order ${order.wo_id} is not finished yet.`);
    return order;
  };
  api.post<{ wo_valid_remarks: string }>(`${A}/maintenance/work_orders/:id/valid/:level`, (call) => {
    const order = validated(call);
    const level = call.params['level'] === '2' ? 2 : 1;
    if (level === 2 && !order.wo_valid1_by) throw refuse(409, 'The first validation is missing.');
    order[`wo_valid${level}_by`] = call.user.name;
    order[`wo_valid${level}_time`] = call.world.time();
    order[`wo_valid${level}_remarks`] = call.body.wo_valid_remarks;
  });
  api.post<{ wo_feedback: string }>(`${A}/maintenance/work_orders/:id/return/:level`, (call) => {
    const order = validated(call);
    order.wo_feedback += feedbackEntry(call.user, call.world.time(), call.body.wo_feedback);
    order.wo_status = 4;
    order.wo_finish_time = NO_TIME;
  });
};
