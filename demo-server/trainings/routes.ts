import { A, found, need, page, refuse, type Area } from '../core/api';
import { documents } from '../engineering/data';
import { attachments } from '../files/data';
import type { World } from '../plant/world';
import { certificates, tests, trainings } from './data';
import { examRoutes } from './exams';

const filesOf = (world: World, ids: number[]) =>
  attachments(world)
    .filter(({ id }) => ids.includes(id))
    .map(({ id, name, ext }) => ({ attachment_id: id, attachment_basename: name, attachment_extension: ext }));

export const trainingArea: Area = (api, server) => {
  examRoutes(api, server);

  api.get(`${A}/risks/trainings`, ({ world, user, query }) => {
    need(user, 55);
    const completed = query['training_completed'];
    const rows = trainings(world)
      .flatMap(({ assigned, ...training }) => {
        const assignment = assigned.find(({ person }) => person === user.code);
        return assignment ? [{ ...training, ...assignment }] : [];
      })
      .filter((row) => !completed || row.training_completed === Number(completed));
    return {
      items: page(rows, query, ['training_code', 'training_name']).map(
        ({ training_code, training_name, training_type, training_completed, training_employee_id }) => ({
          training_code,
          training_name,
          training_type,
          training_completed,
          training_employee_id,
        }),
      ),
    };
  });

  const find = (world: World, code: string | undefined) =>
    found(trainings(world).find(({ training_code }) => training_code === code));

  api.get(`${A}/risks/trainings/:code`, ({ world, params }) => {
    const { training_code, training_name, training_type, training_description, files } = find(world, params['code']);
    return {
      item: { training_code, training_name, training_type, training_description },
      attachments: filesOf(world, files),
      documents: documents(world)
        .slice(0, files.length)
        .map(({ code, name, ext }) => ({ document_code: code, document_name: name, document_extension: ext })),
    };
  });

  api.patch<{ field: string; value: number }>(
    `${A}/risks/trainings/:code/employees/:id`,
    ({ world, user, params, body }) => {
      const { assigned } = find(world, params['code']);
      const own = found(
        assigned.find(
          ({ person, training_employee_id }) => person === user.code && training_employee_id === Number(params['id']),
        ),
      );
      if (body.field !== 'training_completed' || ![0, 1].includes(body.value)) throw refuse(400, 'No such value');
      own.training_completed = body.value;
    },
  );

  api.get(`${A}/risks/tests`, ({ world, user, query }) => {
    need(user, 51);
    const rows = tests(world).map(({ test_id, test_name, asset }) => ({ id: test_id, name: test_name, asset }));
    return { items: page(rows, query, ['id', 'name', 'asset']) };
  });

  api.get(`${A}/risks/tests/:id`, ({ world, user, params }) => {
    need(user, 51);
    const { renewals, files, ...item } = found(tests(world).find(({ test_id }) => test_id === Number(params['id'])));
    return { item, renewals, attachments: filesOf(world, files) };
  });

  api.get(`${A}/risks/certificates`, ({ world, user, query }) => {
    need(user, 47);
    const rows = certificates(world).map(({ id, item }) => ({
      id,
      code: item.certificate_number,
      name: item.certificate_name,
      employee: item.employee,
    }));
    return { items: page(rows, query, ['code', 'name', 'employee']) };
  });

  api.get(`${A}/risks/certificates/:id`, ({ world, user, params }) => {
    need(user, 47);
    const { item, details } = found(certificates(world).find(({ id }) => id === Number(params['id'])));
    return { item, details };
  });
};
