import type { Area } from '../areas';
import { type Call, decodeCode, found, M, page } from '../core/api';
import { pictureUrl } from '../files/pictures';
import type { Person } from '../plant/people';

/** Responsible for a work order can be who may change work orders. */
const WORK_ORDERS = 42;

const TECHNICIAN = 2;

export const employees: Area = (api, { sessions }) => {
  const list = ({ query }: Call<unknown>, people: Person[]) => {
    const { workflow = '', resp, spe_id } = query;
    const rows = people.filter(
      (person) =>
        (!Number(workflow) || person.workflows[Number(workflow)]) &&
        (resp !== 'true' || (person.rights[WORK_ORDERS] ?? 0) > 1) &&
        (!spe_id || person.speciality_id === Number(spe_id)),
    );
    return {
      items: page(rows, query, ['code', 'name']).map(({ id, code, name, speciality_id, role }) => ({
        id,
        code,
        name,
        spe_id: speciality_id,
        ...(id % 4 ? { pic: 0, base64: '' } : { pic: 1, base64: pictureUrl(id) }),
        on_line: sessions.isSignedIn(code) ? 1 : 0,
        nb_wo: role === TECHNICIAN ? id % 6 : 0,
      })),
    };
  };

  /** The user's scope is the own speciality. */
  api.get(`${M}/admin/employees`, (call) =>
    list(
      call,
      call.query['scope'] === 'all'
        ? call.world.people
        : call.world.people.filter(({ speciality_id }) => speciality_id === call.user.speciality_id),
    ),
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
