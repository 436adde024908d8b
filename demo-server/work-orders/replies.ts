import { documents, errorMessages } from '../engineering/data';
import { attachments } from '../files/data';
import type { Person } from '../plant/people';
import { partNames } from '../plant/spare-parts';
import type { World } from '../plant/world';
import { workOrders } from './data';
import type { EmployeeLine, SparePartLine, Task, WorkOrder } from './record';
import { PROCEDURES, SITE_RULES } from './register';

const text = (entry?: { code: string; name: string }) => (entry ? `${entry.code} ${entry.name}` : '');

const linked = ({ wo_id, wo_name, wo_status }: WorkOrder) => ({ id: wo_id, name: wo_name, status: wo_status });

export const listRow = (order: WorkOrder) => ({
  ...linked(order),
  time: order.wo_status > 7 ? order.wo_finish_time : order.wo_schedule_time,
  asset: text(order.asset),
  asset_code: order.asset.code,
  asset_name: order.asset.name,
  priority_id: order.priority.id,
});

const taskReply = (wo_id: number, task: Task, at: number) => {
  const { asset, parameter, readBy, readAt, resultBy, resultAt, ...plain } = task;
  return {
    ...plain,
    wo_id,
    wo_task_sequence: at + 1,
    asset_code: asset.code,
    asset_name: asset.name,
    parameter_id: parameter?.id ?? 0,
    parameter_code: parameter?.code ?? '',
    parameter_name: parameter?.name ?? '',
    parameter_unit: parameter?.unit ?? '',
    parameter_last_value: parameter?.last_value ?? '',
    rfid_code: plain.wo_task_man_scan > 1 ? asset.code : '',
  };
};

const taskGroups = ({ wo_id, tasks }: WorkOrder) =>
  [...new Set(tasks.map(({ asset }) => asset))].map((asset) => ({
    asset: text(asset),
    asset_task: tasks.filter((task) => task.asset === asset).map((task, at) => taskReply(wo_id, task, at)),
  }));

const employeeReply = ({ person, ...plain }: EmployeeLine) => ({
  ...plain,
  employee_id: person.id,
  employee_code: person.code,
  employee_name: person.name,
});

const sparePartReply = ({ spareParts }: World, line: SparePartLine) => {
  const part = spareParts.find(({ id }) => id === line.sp_id)!;
  return {
    ...line,
    ...partNames(part),
    sp_current_quantity: part.quantity,
    sp_unit_price: part.price,
  };
};

/** Files of the work order, of its tasks, and of the request that led to it. */
const filesOf = (world: World, { wo_id, request, tasks }: WorkOrder) =>
  attachments(world)
    .filter(({ page, target }) =>
      page === 'wo_task'
        ? tasks.some(({ wo_task_id }) => wo_task_id === target)
        : target === (page === 'mr' ? request : page === 'wo' && wo_id),
    )
    .map(({ id, name, ext }) => ({ id, name, ext }));

const links = (world: World, { wo_id, previous }: WorkOrder) => ({
  son_wos: workOrders(world)
    .filter((order) => order.previous === wo_id && !isProcedure(order))
    .map(linked),
  prev_wos: workOrders(world)
    .filter((order) => order.wo_id === previous)
    .map(linked),
});

const isProcedure = ({ mp_code }: WorkOrder) => PROCEDURES.some(({ code }) => code === mp_code);

export const proceduresOf = (asset_code: string, after?: number) =>
  PROCEDURES.filter((procedure) => procedure.asset === asset_code && (after ?? procedure.after) === procedure.after);

const completion = ({ tasks, wo_status }: WorkOrder) =>
  wo_status > 5
    ? 100
    : Math.round((100 * tasks.filter(({ task_result_code }) => task_result_code).length) / (tasks.length || 1));

/** All that the execution screen and the edit form show of a work order. */
export function bundle(world: World, user: Person, order: WorkOrder) {
  const {
    asset,
    type,
    priority,
    speciality,
    creator,
    requester,
    request,
    responsible,
    previous,
    tasks,
    employees,
    spareParts,
    permits,
    authorization,
    acceptance,
    ...plain
  } = order;
  const location = world.locations.find(({ id }) => id === asset.location_id)!;
  const rules = SITE_RULES[asset.code] ?? {};
  const [latitude, longitude] = rules.position ?? [0, 0];
  const procedures = proceduresOf(asset.code);
  return {
    wo: {
      ...plain,
      asset_code: asset.code,
      asset_name: asset.name,
      wo_asset_id: asset.id,
      type_type: type.family,
      type_code: type.code,
      type_name: type.name,
      wo_type_id: type.id,
      priority_code: priority.code,
      priority_name: priority.name,
      wo_priority_id: priority.id,
      speciality_code: speciality.code,
      speciality_name: speciality.name,
      wo_speciality_id: speciality.id,
      location_code: location.code,
      location_name: location.name,
      wo_responsible: responsible ? text(responsible) : null,
      wo_responsible_id: responsible?.id ?? null,
      wo_responsible_phone: responsible?.phone ?? '',
      mr_requester: text(requester),
      mr_requester_phone: requester?.phone ?? '',
      wo_creator: text(creator),
      mr_latitude: requester && latitude ? latitude + 0.0004 : 0,
      mr_longitude: requester && longitude ? longitude - 0.0006 : 0,
      mr_altitude: null,
      asset_latitude: latitude,
      asset_longitude: longitude,
      asset_altitude: null,
      asset_safety_instruction: rules.safety ?? '',
      asset_forbidden_action: rules.forbidden ?? '',
      asset_authorisation_required: rules.authorisation ?? 0,
      asset_nature: 0,
      asset_sop_id: procedures.length ? asset.id : null,
      error_message:
        errorMessages(world).find(({ error_message_id }) => error_message_id === plain.wo_error_message_id)
          ?.error_message ?? '',
    },
    tasks: taskGroups(order),
    attachments: filesOf(world, order),
    spare_parts: spareParts.map((line) => sparePartReply(world, line)),
    employees: employees.map(employeeReply),
    authorization,
    acceptance,
    permits: permits.map(({ permit_id, wp_name, permit_status }) => ({ permit_id, wp_name, permit_status })),
    documents: documents(world)
      .filter((document) => document.asset === asset)
      .map(({ code, name, ext }) => ({ code, name, ext })),
    sop_plans: procedures.map(({ code, name }) => ({
      mp_code: code,
      mp_name: name,
      mp_last_finish_time: `${world.day(-40)} 15:00:00`,
    })),
    sop_wos: workOrders(world)
      .filter((other) => other.previous === order.wo_id && isProcedure(other))
      .map((other) => ({
        wo_id: other.wo_id,
        wo_name: other.wo_name,
        wo_status: other.wo_status,
        rate: completion(other),
      })),
    ...links(world, order),
    have_nfc: tasks.some(({ wo_task_man_scan }) => wo_task_man_scan === 3) ? 1 : 0,
    trainings_ok:
      !rules.trade || world.specialities.some(({ id, code }) => id === user.speciality_id && code === rules.trade),
  };
}

/** The closed work order's screen has its own names for some members. */
export function historyReply(world: World, user: Person, order: WorkOrder) {
  const { wo, ...lists } = bundle(world, user, order);
  const { tasks, employees, spare_parts, attachments: files, son_wos, prev_wos } = lists;
  return {
    item: {
      ...wo,
      wo_type_code: wo.type_code,
      wo_type_name: wo.type_name,
      wo_priority_code: wo.priority_code,
      wo_priority_name: wo.priority_name,
      wo_speciality_code: wo.speciality_code,
      wo_speciality_name: wo.speciality_name,
      wo_responsible_code: order.responsible?.code ?? '',
      wo_responsible_name: order.responsible?.name ?? '',
      wo_error_message: wo.error_message,
      fm_comment: wo.wo_failure_mode_comment,
      fmec_comment: wo.wo_failure_mechanism_comment,
      fc_comment: wo.wo_failure_cause_comment,
      ma_comment: wo.wo_maintenance_activity_comment,
    },
    tasks,
    employees,
    spare_parts,
    attachments: files,
    son_wos,
    prev_wos,
  };
}

export const taskResult = ({ asset, parameter, ...task }: Task) => ({
  asset_code: asset.code,
  asset_name: asset.name,
  task_name: task.task_name,
  task_result_code: task.task_result_code,
  wo_task_remark: task.wo_task_remark,
  wo_task_result_time: task.resultAt,
  wo_task_result_updater: text(task.resultBy),
  parameter_code: parameter?.code ?? '',
  parameter_name: parameter?.name ?? '',
  parameter_unit: parameter?.unit ?? '',
  parameter_reading_value: task.reading ?? '',
  parameter_reading_cumul: task.reading ?? '',
  parameter_reading_saved_by: text(task.readBy),
  parameter_reading_saved_time: task.readAt,
});

const escape = (value: string) => value.replace(/[&<>]/g, (sign) => `&#${sign.charCodeAt(0)};`);

/** One entry of the running feedback. */
export const feedbackEntry = (author: Person, time: string, feedback: string): string =>
  `<strong>${escape(author.name)} - ${time.slice(0, 16)}</strong><hr><p>${escape(feedback)}</p>`;

export const printedPage = (order: WorkOrder): string =>
  `<h1>${order.wo_id} ${escape(order.wo_name)}</h1><p>${escape(text(order.asset))}</p>${order.wo_description}` +
  `<table>${order.tasks
    .map((task) => `<tr><td>${escape(text(task.asset))}</td><td>${escape(task.task_name)}</td><td>☐</td></tr>`)
    .join('')}</table>`;
