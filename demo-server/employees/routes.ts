import { A, type Call, decodeCode, found, M, page, refuse, type Area } from '../core/api';
import { pictureUrl, uploadedPicture } from '../files/pictures';
import type { Person } from '../plant/people';
import { sample } from '../plant/world';
import { workOrders } from '../work-orders/data';

/** Responsible for a work order can be who may change work orders. */
const WORK_ORDERS = 42;

/** The people's pictures by id. */
export const pictures = sample(
  ({ people }) => new Map(people.filter(({ id }) => id % 4 === 0).map(({ id }) => [id, pictureUrl(id)])),
);

/** Accounts are for administrators only. */
function account({ world, user, params }: Call<unknown>): Person {
  if (!user.is_admin) throw refuse(403, 'You are not allowed to do this.');
  return found(world.people.find(({ code }) => code === params['code']));
}

export const employees: Area = (api, { sessions }) => {
  const list = ({ world, query }: Call<unknown>, people: Person[]) => {
    const { workflow = '', resp, spe_id } = query;
    const rows = people.filter(
      (person) =>
        (!Number(workflow) || person.workflows[Number(workflow)]) &&
        (resp !== 'true' || (person.rights[WORK_ORDERS] ?? 0) > 1) &&
        (!spe_id || person.speciality_id === Number(spe_id)),
    );
    return {
      items: page(rows, query, ['code', 'name']).map(({ id, code, name, speciality_id }) => ({
        id,
        code,
        name,
        spe_id: speciality_id,
        pic: pictures(world).has(id) ? 1 : 0,
        base64: pictures(world).get(id) ?? '',
        on_line: sessions.isSignedIn(code) ? 1 : 0,
        nb_wo: workOrders(world).filter(
          ({ wo_status, employees }) => wo_status < 6 && employees.some(({ person }) => person.code === code),
        ).length,
      })),
    };
  };

  /** The user's scope is the own speciality. */
  api.get(`${M}/admin/employees`, (call) => {
    const { scope, list: whose } = call.query;
    if (whose === 'all_employee' && !call.user.is_admin) throw refuse(403, 'You are not allowed to do this.');
    return list(
      call,
      scope === 'all' || whose === 'all_employee'
        ? call.world.people
        : call.world.people.filter(({ speciality_id }) => speciality_id === call.user.speciality_id),
    );
  });

  api.get(`${M}/admin/employees/:code`, (call) => {
    const { id, code, name, phone, email, refused } = account(call);
    return {
      item: {
        ...{ employee_id: id, employee_code: code, employee_name: name, employee_phone: phone, employee_email: email },
        user_login_attempts: refused === 'locked' ? 11 : 0,
        item_id: id,
      },
    };
  });
  api.patch<{ field: string }>(`${A}/admin/employees/:code`, (call) => {
    const person = account(call);
    if (call.body.field === 'unlock' && person.refused === 'locked') delete person.refused;
  });
  api.post(`${M}/admin/employees/:code/picture`, async (call) => {
    const { id } = account(call);
    const picture = await uploadedPicture(call.request);
    pictures(call.world).set(id, picture);
    return { base64_pic: picture, base64_bn: picture };
  });

  api.post<{ employee_name: string; employee_temperature: number }>(`${A}/admin/employee_temperature`, ({ body }) =>
    Number(body.employee_temperature) > 37.3
      ? { tp_result: 'high', tp_message: `${body.employee_name}：体温偏高，请联系医务室` }
      : { tp_result: 'ok', tp_message: '' },
  );

  /** Each asset has its own few people. */
  api.get(`${M}/assets/register/:code/employees`, (call) => {
    const code = decodeCode(call.params['code']!);
    const asset = found(call.world.assets.find((known) => known.code === code));
    return list(
      call,
      call.world.people.filter(({ id }) => id % 5 === asset.id % 5),
    );
  });
};
