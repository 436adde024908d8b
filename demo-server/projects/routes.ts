import { A, found, M, need, page, refuse, type Call, type Area } from '../core/api';
import type { Person } from '../plant/people';
import type { World } from '../plant/world';
import { workOrders } from '../work-orders/data';
import { projectOrders, projects, type Project } from './data';

const text = (entry?: { code: string; name: string }) => (entry ? `${entry.code} ${entry.name}` : '');

const WRITABLE = /^project_(name|code|start_date|planned_end_date|adjusted_end_date|description|ff_\d)$/;

function itemOf({ locations }: World, { manager, ...project }: Project) {
  return {
    ...project,
    project_manager_id: manager?.id ?? null,
    project_manager: text(manager),
    location: text(locations.find(({ id }) => id === project.project_location_id)),
  };
}

/** Those who take part in the validation, and by the plant's settings the project's own manager. */
const mayValidate = (user: Person, { manager }: Project) => !!user.workflows[7] || manager === user;

export const projectArea: Area = (api) => {
  const find = ({ world, user, params }: Call<unknown>) => {
    need(user, 36);
    return found(projects(world).find(({ project_code }) => project_code === params['code']));
  };

  api.get(`${M}/engineering/projects`, ({ world, user, query }) => {
    need(user, 36);
    const rows = projects(world).map((project) => ({
      code: project.project_code,
      name: project.project_name,
      status: project.project_status,
      time: project.project_last_update_time,
    }));
    return { items: page(rows, query, ['code', 'name']) };
  });

  api.get(`${M}/engineering/projects/:code`, (call) => {
    const project = find(call);
    const ids = projectOrders(call.world);
    return {
      item: itemOf(call.world, project),
      details: workOrders(call.world)
        .filter(({ wo_id }) => ids.get(wo_id) === project.project_id)
        .map(({ wo_id, wo_name, wo_status, wo_schedule_time }) => ({ wo_id, wo_name, wo_status, wo_schedule_time })),
    };
  });

  api.patch<{ action: string }>(`${M}/engineering/projects/:code`, (call) => {
    const { world, user, body } = call;
    const project = find(call);
    if (project.project_status > 5) throw refuse(409, 'This project is closed.');
    if (body.action === 'valid') {
      if (!mayValidate(user, project)) throw refuse(403, 'You are not allowed to do this.');
      if (project.project_status > 1) throw refuse(409, 'This project is already validated.');
      Object.assign(project, {
        project_status: 5,
        project_validator: user.name,
        project_validation_time: world.time(),
      });
    } else if (body.action === 'closure') {
      Object.assign(project, { project_status: 6, project_closure_date: world.day() });
    } else throw refuse(400, 'There is nothing to do.');
  });

  const path = `${A}/engineering/projects`;
  api.get(`${path}/:code`, (call) => ({ item: itemOf(call.world, find(call)) }));

  type Input = Record<string, unknown>;
  function take({ world, user, body }: Call<Input>, project: Project): void {
    need(user, 36, 2);
    if (!String(body['project_name'] ?? '').trim()) throw refuse(400, 'The project has no name.');
    const location = world.locations.find(({ id }) => id === Number(body['project_location_id']));
    if (!location) throw refuse(400, 'The project has no location.');
    const manager = world.people.find(({ id }) => id === Number(body['project_manager_id']));
    Object.assign(project, Object.fromEntries(Object.entries(body).filter(([member]) => WRITABLE.test(member))), {
      project_location_id: location.id,
      manager,
      project_last_update_time: world.time(),
      project_updater: user.name,
    });
  }

  api.post<Input>(path, (call) => {
    const { world, body } = call;
    const project_id = world.newId();
    const project_code = String(body['project_code'] ?? '').trim() || `P-${project_id}`;
    if (projects(world).some((known) => known.project_code === project_code)) {
      throw refuse(409, `The code ${project_code} is taken.`);
    }
    const project: Project = {
      ...{ project_id, project_code, project_name: '', project_location_id: 0, project_budget: '' },
      ...{ project_start_date: '', project_planned_end_date: '', project_adjusted_end_date: '' },
      ...{ project_status: 0, project_validator: '', project_validation_time: '', project_closure_date: '' },
      ...{ project_description: '', project_last_update_time: '', project_feedback: '', project_updater: '' },
      ...{ project_ff_1: '', project_ff_2: '' },
    };
    take(call, project);
    project.project_code = project_code;
    projects(world).unshift(project);
    return { id: project_id };
  });
  api.put<Input>(`${path}/:code`, (call) => {
    const project = find(call);
    if (project.project_status > 5) throw refuse(409, 'This project is closed.');
    const { project_code } = project;
    take(call, project);
    project.project_code = project_code;
  });
};
