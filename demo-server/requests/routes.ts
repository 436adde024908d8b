import { found, M, need, needWorkflow, page, refuse, type Call, type Area } from '../core/api';
import { attachments } from '../files/data';
import { errorMessages } from '../engineering/data';
import { NO_TIME } from '../plant/world';
import { clock } from '../core/clock';
import { announce, findOrder, personOf, refuseClosed, setFailureCode } from '../work-orders/access';
import { workOrders } from '../work-orders/data';
import { createOrder, PRIORITIES, TYPES } from '../work-orders/record';
import { createRequest, maintenanceRequests, newest, requestsOf, validators, type MaintenanceRequest } from './data';
import { declinedReply, filesOf, requestReply, requestRow, timeline } from './replies';

type Input = Record<string, unknown>;

const find = ({ world, params }: Call<unknown>) =>
  found(maintenanceRequests(world).find(({ mr_id }) => mr_id === Number(params['id'])));

/** While nobody has decided, the request is its author's. */
function ownOpen(call: Call<unknown>): MaintenanceRequest {
  const request = find(call);
  if (request.requester !== call.user) throw refuse(403, 'This request is not yours.');
  if (request.mr_status) throw refuse(409, 'The request has been decided already.');
  return request;
}

/** The members that the form sends. */
function read({ world, user, body }: Call<Input>) {
  const asset = world.assets.find(({ code }) => code === body['asset_code']);
  if (!asset) throw refuse(400, `There is no asset ${String(body['asset_code'])}.`);
  const text = (name: string) => String(body[name] ?? '');
  if (!text('mr_name').trim()) throw refuse(400, 'The request has no name.');
  const byId = <T extends { id: number }>(rows: T[], name: string) => rows.find(({ id }) => id === Number(body[name]));
  const priority = byId(PRIORITIES, 'mr_priority_id');
  if (!priority) throw refuse(400, 'The request has no priority.');
  let mr_error_message_id = Number(body['mr_error_message_id']) || 0;
  if (mr_error_message_id < 0) {
    mr_error_message_id = world.newId();
    errorMessages(world).unshift({
      error_message_id: mr_error_message_id,
      error_message: text('error_message'),
      error_message_description: '',
      error_message_creation_time: world.time(),
      error_message_creator: user.name,
      error_message_last_update_time: NO_TIME,
      error_message_updater: '',
    });
  }
  return {
    asset,
    priority,
    mr_error_message_id,
    mr_name: text('mr_name'),
    mr_description: text('mr_description'),
    mr_failure_time: clock(body['mr_failure_time']),
    type: byId(TYPES, 'mr_type_id'),
    speciality: byId(world.specialities, 'mr_speciality_id'),
    mr_impact_function: text('mr_impact_function'),
    mr_failure_mode_id: Number(body['mr_failure_mode_id']) || 0,
    mr_previous_wo_id: Number(body['mr_previous_wo_id']) || 0,
    mr_latitude: Number(body['mr_latitude']) || 0,
    mr_longitude: Number(body['mr_longitude']) || 0,
    mr_ff_1: text('mr_ff_1'),
    mr_ff_2: text('mr_ff_2'),
    mr_ff_3: text('mr_ff_3'),
  };
}

function accept({ world, user, push }: Call<unknown>, request: MaintenanceRequest) {
  const { mr_id, mr_name, asset, requester, priority, mr_previous_wo_id } = request;
  const order = createOrder(world, {
    ...{ wo_name: mr_name, asset, priority, requester, creator: user, request: mr_id },
    type: request.type ?? TYPES[0]!,
    speciality: request.speciality ?? world.specialities[0]!,
    wo_description: request.mr_description,
    wo_failure_time: request.mr_failure_time,
    wo_error_message_id: request.mr_error_message_id,
    ...(request.mr_impact_function && { wo_impact_function: request.mr_impact_function }),
    ...(mr_previous_wo_id && { previous: mr_previous_wo_id }),
  });
  setFailureCode(order, 'fm', request.mr_failure_mode_id);
  workOrders(world).push(order);
  Object.assign(request, { mr_status: 6, order });
  if (requester !== user) push(requester, { type: 'mr', alert: `Accepted: ${mr_name}`, id: mr_id });
  return { mr_status: 6, wo_id: order.wo_id };
}

function decline({ world, user, push }: Call<unknown>, request: MaintenanceRequest, reason: string) {
  if (!reason) throw refuse(400, 'The reason is missing.');
  const { mr_id, mr_name, requester } = request;
  Object.assign(request, {
    mr_status: 9,
    canceller: user,
    mr_cancel_time: world.time(),
    mr_cancel_description: reason,
  });
  if (requester !== user) push(requester, { type: 'mr_cancelled', alert: `Declined: ${mr_name}`, id: mr_id });
  return { mr_status: 9 };
}

export const requests: Area = (api) => {
  const root = `${M}/requests/requests`;

  api.get(root, ({ world, user, query }) => {
    const status = query['mr_status'] ?? '';
    const rows = requestsOf(world, user, query['page_type']).filter(
      ({ mr_status, order }) =>
        !status || (status === 'finished' ? (order?.wo_status ?? 0) > 5 : mr_status === Number(status)),
    );
    const shown = rows.sort(newest).map((request) => ({
      request,
      id: request.mr_id,
      name: request.mr_name,
      asset: `${request.asset.code} ${request.asset.name}`,
    }));
    return {
      items: page(shown, query, ['id', 'name', 'asset']).map(({ request }) => requestRow(world, user, request)),
    };
  });

  api.post<Input>(root, (call) => {
    const { world, user, push } = call;
    need(user, 1, 2);
    const request = createRequest(world, { ...read(call), requester: user });
    maintenanceRequests(world).push(request);
    for (const validator of validators(world)) {
      if (validator === user) continue;
      push(validator, { type: 'new_mr', alert: `New request: ${request.mr_name}`, id: request.mr_id });
    }
    return { id: request.mr_id };
  });

  api.get(`${root}/:id`, (call) => {
    const { world, user } = call;
    const request = find(call);
    return {
      v: 2,
      mr: requestReply(world, user, request),
      attachments: filesOf(world, 'mr', request.mr_id),
      wo_attachments: filesOf(world, 'wo', request.order?.wo_id),
    };
  });
  api.put<Input>(`${root}/:id`, (call) => {
    Object.assign(ownOpen(call), read(call));
  });

  api.put<{ mr_status: number; cancel_description?: string }>(`${root}/:id/status`, (call) => {
    const { user, body } = call;
    const request = find(call);
    const cancelsOwn = body.mr_status === 9 && request.requester === user;
    if (!cancelsOwn) needWorkflow(user, 1);
    if (request.mr_status) throw refuse(409, 'The request has been decided already.');
    return body.mr_status === 9 ? decline(call, request, body.cancel_description ?? '') : accept(call, request);
  });

  api.delete(`${root}/:id/attachments/:file`, (call) => {
    const { mr_id } = ownOpen(call);
    const files = attachments(call.world);
    const file = found(
      files.find(({ id, page, target }) => id === Number(call.params['file']) && page === 'mr' && target === mr_id),
    );
    files.splice(files.indexOf(file), 1);
  });

  const declined = ({ world, user }: Call<unknown>) =>
    maintenanceRequests(world).filter(
      ({ mr_status, requester }) => mr_status === 9 && (requester === user || !!user.workflows[1]),
    );
  api.get(`${M}/requests/cancelled`, (call) => {
    const rows = declined(call).sort((one, other) => other.mr_cancel_time.localeCompare(one.mr_cancel_time));
    const items = rows.map((request) => ({
      id: request.mr_id,
      name: request.mr_name,
      asset_code: request.asset.code,
      asset_name: request.asset.name,
      time: request.mr_failure_time,
    }));
    return { items: page(items, call.query, ['id', 'name', 'asset_code', 'asset_name']) };
  });
  api.get(`${M}/requests/cancelled/:id`, (call) => {
    const request = found(declined(call).find(({ mr_id }) => mr_id === Number(call.params['id'])));
    return { mr: declinedReply(request), attachments: filesOf(call.world, 'mr', request.mr_id) };
  });

  const order = `${M}/maintenance/work_orders/:id`;
  api.put<Input>(`${order}/schedule`, ({ world, user, params, body, push }) => {
    needWorkflow(user, 1);
    const record = findOrder(world, params['id']);
    refuseClosed(record);
    const responsible = personOf(world, body['wo_responsible_id']);
    const [schedule, target] = [clock(body['wo_schedule_time']), clock(body['wo_target_time'])];
    if (!responsible || schedule === NO_TIME || target < schedule) throw refuse(400, 'The schedule is incomplete.');
    if (responsible !== record.responsible && responsible !== user) announce(push, responsible, record);
    const speciality = found(world.specialities.find(({ id }) => id === Number(body['mr_speciality_id'])));
    Object.assign(record, { responsible, speciality, wo_schedule_time: schedule, wo_target_time: target });
    if (record.wo_status === 0) record.wo_status = 3;
  });
  api.get(`${order}/history`, ({ world, params }) => {
    const record = findOrder(world, params['id']);
    return timeline(
      record,
      maintenanceRequests(world).find((request) => request.order === record),
    );
  });
};
