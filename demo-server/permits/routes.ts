import { A, found, M, need, page, refuse, type Call, type Area } from '../core/api';
import { attachments } from '../files/data';
import type { Person } from '../plant/people';
import type { World } from '../plant/world';
import { findOrder, refuseClosed } from '../work-orders/access';
import { workOrders } from '../work-orders/data';
import { createPermit, hasNoAnswer, isActive, maySign, TEMPLATES, type Permit } from './record';

interface Form {
  wo_id: number | string;
  wp_id: number | string;
  permit_supplier_id?: number | null;
  permit_wp_next_sequence?: number | string;
  permit_ff_1?: string;
  permit_ff_2?: string;
}

const all = (world: World) => workOrders(world).flatMap((order) => order.permits.map((permit) => ({ order, permit })));

const find = ({ world, params }: Call<unknown>) =>
  found(all(world).find(({ permit }) => permit.permit_id === Number(params['id'])));

/** Waits for this person's signature. */
const awaits = (permit: Permit, user: Person): boolean =>
  [1, 3, 4, 5].includes(permit.permit_status) && maySign(permit, permit.next, user);

export const countPermits = (world: World, user: Person): number =>
  all(world).filter(({ permit }) => awaits(permit, user)).length;

/** The creator's permit, while it may be changed. */
function own(call: Call<unknown>): Permit {
  const { permit } = find(call);
  need(call.user, 49, 2);
  if (permit.creator !== call.user) throw refuse(403, 'Only its creator may change a work permit.');
  if (!isActive(permit)) throw refuse(409, 'The work permit is closed.');
  return permit;
}

const fields = ({ permit_supplier_id, permit_ff_1, permit_ff_2 }: Form) => ({
  permit_supplier_id: Number(permit_supplier_id) || null,
  permit_ff_1: permit_ff_1 ?? null,
  permit_ff_2: permit_ff_2 ?? null,
});

function callValidators({ push }: Call<unknown>, { permit_id, wp_name, validators, next }: Permit): void {
  for (const { level, person } of validators) {
    if (level === next) push(person, { type: 'permit', alert: `Please sign: ${wp_name}`, id: permit_id });
  }
}

export const workPermits: Area = (api) => {
  const path = 'maintenance/permits';

  api.get(`${M}/risks/wp`, ({ query }) => ({
    items: page(TEMPLATES, query, ['code', 'name']).map(({ id, code, name, have_supplier }) => ({
      ...{ id, code, name, have_supplier },
    })),
  }));

  api.get(`${M}/${path}`, ({ world, user, query }) => {
    need(user, 49);
    const rows = all(world)
      .filter(({ permit }) => query['page_type'] !== '1' || awaits(permit, user))
      .filter(({ permit }) => !query['status'] || permit.permit_status === Number(query['status']))
      .map(({ order, permit }) => ({
        permit_id: permit.permit_id,
        wp_name: permit.wp_name,
        status: permit.permit_status,
        wo_id: order.wo_id,
        wo_name: order.wo_name,
        time: permit.permit_creation_time,
      }))
      .sort((one, other) => other.time.localeCompare(one.time));
    return { items: page(rows, query, ['permit_id', 'wp_name', 'wo_id', 'wo_name']) };
  });

  api.post<Form>(`${M}/${path}`, ({ world, user, body }) => {
    need(user, 49, 2);
    const order = findOrder(world, body.wo_id);
    refuseClosed(order);
    const template = found(TEMPLATES.find(({ id }) => id === Number(body.wp_id)));
    const permit = createPermit(world, template.id, user, fields(body));
    order.permits.push(permit);
    return { id: permit.permit_id };
  });

  api.get(`${M}/${path}/:id`, (call) => {
    const { order, permit } = find(call);
    const { world } = call;
    const { template, creator } = permit;
    const supplier = world.suppliers.find(({ id }) => id === permit.permit_supplier_id);
    const location = found(world.locations.find(({ id }) => id === order.asset.location_id));
    const levels = template.levels.map((level, at) => ({ ...level, seq: at + 1 }));
    return {
      item: {
        permit_id: permit.permit_id,
        permit_wp_id: template.id,
        permit_wp_name: template.name,
        permit_have_supplier: template.have_supplier,
        wo_id: order.wo_id,
        wo_name: order.wo_name,
        wo_status: order.wo_status,
        permit_supplier_id: permit.permit_supplier_id,
        supplier_code: supplier?.code ?? null,
        supplier_name: supplier?.name ?? null,
        asset: `${order.asset.code} ${order.asset.name}`,
        location: `${location.code} ${location.name}`,
        permit_creator: `${creator.code} ${creator.name}`,
        permit_creator_id: creator.id,
        permit_creation_time: permit.permit_creation_time,
        permit_status: permit.permit_status,
        wp_level: levels.length,
        permit_wp_next_sequence: permit.next,
        permit_ff_1: permit.permit_ff_1,
        permit_ff_2: permit.permit_ff_2,
        ...Object.fromEntries(
          levels.flatMap(({ seq, label, description }) => [
            [`permit_wp_label_${seq}`, label],
            [`permit_wp_description_${seq}`, description],
          ]),
        ),
      },
      validators: permit.validators.map(({ id, level, person: { code, name } }) => ({
        ...{ id, code, name, validator_sequence: level },
      })),
      lines: permit.lines.map(({ line_permit_id, level, step, line_result }) => ({
        line_permit_id,
        line_sequence: level,
        line_name: step.name,
        line_type: step.type,
        line_options: (step.options ?? []).map((name, at) => ({ line_option_id: at + 1, line_option_name: name })),
        line_result,
        line_is_required: step.optional ? 0 : 1,
      })),
      signatures: permit.signatures.map(({ level, person, time, remarks, result }) => ({
        signature_sequence: level,
        signature_done_by: person.name,
        signature_time: time,
        signature_remarks: remarks,
        signature_result: result,
      })),
      roles: levels.map(({ seq, roles }) => ({ seq, roles: roles.join(', ') })),
      apiVersion: 1,
      attachments: attachments(world)
        .filter(({ page, target }) => page === 'permit' && target === permit.permit_id)
        .map(({ id, name, ext }) => ({ id, name, ext })),
    };
  });

  api.put<Form>(`${A}/${path}/:id`, (call) => {
    const { order, permit } = find(call);
    own(call);
    const { body, world } = call;
    const template = found(TEMPLATES.find(({ id }) => id === Number(body.wp_id)));
    const target = findOrder(world, body.wo_id);
    const changed = template === permit.template ? permit : createPermit(world, template.id, permit.creator);
    const { permit_id, permit_status, permit_creation_time } = permit;
    Object.assign(permit, changed, fields(body), { permit_id, permit_status, permit_creation_time });
    permit.next = Math.min(Math.max(Number(body.permit_wp_next_sequence) || 1, 1), template.levels.length);
    order.permits.splice(order.permits.indexOf(permit), 1);
    target.permits.push(permit);
  });

  api.patch<{ field: string; value: number }>(`${A}/${path}/:id`, (call) => {
    const permit = own(call);
    permit.permit_status = call.body.value;
    if (permit.permit_status === 5) callValidators(call, permit);
  });

  api.get(`${A}/${path}/:id/validators`, (call) => {
    const people = call.world.people.filter(({ rights, refused }) => rights[49] === 2 && !refused);
    return {
      items: page(people, call.query, ['code', 'name']).map(({ id, code, name, role }) => ({
        ...{ id, code, name, role: role === 2 ? 'technician' : 'supervisor' },
      })),
    };
  });
  api.post<{ validator_sequence: number; validator_employee_id: number }>(`${A}/${path}/:id/validators`, (call) => {
    const { validator_sequence: level, validator_employee_id } = call.body;
    const person = found(call.world.people.find(({ id }) => id === validator_employee_id));
    const id = call.world.newId();
    own(call).validators.push({ id, level, person });
    return { id, sequence: level };
  });
  api.delete(`${A}/${path}/:id/validators/:validator`, (call) => {
    const permit = own(call);
    const left = permit.validators.filter(({ id }) => id !== Number(call.params['validator']));
    const rowCount = permit.validators.length - left.length;
    permit.validators = left;
    return { rowCount };
  });

  api.patch<{ value: string | number[] }>(`${A}/${path}/:id/lines/:line`, (call) => {
    const { permit } = find(call);
    const line = found(permit.lines.find(({ line_permit_id }) => line_permit_id === Number(call.params['line'])));
    if (!isActive(permit) || line.level !== permit.next || !maySign(permit, line.level, call.user)) {
      throw refuse(403, 'It is not your turn to answer.');
    }
    line.line_result = call.body.value;
  });

  api.post<{ sequence: number; result: number; remarks: string }>(`${M}/${path}/:id/signatures`, (call) => {
    const { permit } = find(call);
    const { user, world, body } = call;
    const { sequence: level, result, remarks } = body;
    if (level !== permit.next || !awaits(permit, user)) throw refuse(403, 'It is not your turn to sign.');
    if (permit.lines.some((line) => line.level === level && !line.step.optional && hasNoAnswer(line))) {
      throw refuse(400, 'SORRY_NO_REASON');
    }
    const time = world.time();
    permit.signatures.push({ level, person: user, time, remarks, result });
    const isLast = level === permit.template.levels.length;
    permit.permit_status = result === 6 && !isLast ? 5 : result;
    if (result === 2) permit.next = 1;
    if (result === 6 && !isLast) {
      permit.next++;
      callValidators(call, permit);
    }
    return { updated: time, user: user.name, next_sequence: permit.next, status: permit.permit_status };
  });
};
