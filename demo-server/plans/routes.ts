import dayjs, { type ManipulateType } from 'dayjs';
import { found, M, need, needWorkflow, page, refuse, type Area } from '../core/api';
import { NO_TIME, type World } from '../plant/world';
import { clock } from '../core/clock';
import { findOrder, refuseClosed } from '../work-orders/access';
import { workOrders } from '../work-orders/data';
import { addTasks, createOrder } from '../work-orders/record';
import { CHECKLISTS } from '../work-orders/register';
import { filtered, openLinks } from '../work-orders/selection';
import { plans, type Plan } from './data';

interface Release {
  mp_next_date?: string;
  immediate_realease?: number;
  wo_previous_wo_id?: number;
}

const text = ({ code, name }: { code: string; name: string }) => `${code} ${name}`;

const UNITS: Record<string, ManipulateType> = { H: 'hour', D: 'day', W: 'week', M: 'month', Y: 'year' };

/** The plan's own calendar goes on from the released date. */
function nextDate({ period, unit, next }: Plan, released: string): string {
  const step = UNITS[unit];
  return step ? dayjs(released).add(period, step).format('YYYY-MM-DD HH:mm:ss') : next;
}

export const maintenancePlans: Area = (api) => {
  const path = `${M}/engineering/mp`;
  const find = (world: World, code: string | undefined) => found(plans(world).find((plan) => plan.code === code));
  const ordersOf = (world: World, { code }: Plan) => workOrders(world).filter(({ mp_code }) => mp_code === code);

  api.get(path, ({ world, user, query }) => {
    need(user, 21);
    const all = plans(world).map((plan) => ({ ...plan, wo_status: plan.status }));
    const rows = filtered(all, query).map(({ code, name, assets, next }) => ({
      ...{ code, name, asset: text(assets[0]!), time: next },
    }));
    return { items: page(rows, query, ['code', 'name', 'asset']) };
  });

  // Also for those without the list: assets and work orders lead here.
  api.get(`${path}/:code`, ({ world, user, params }) => {
    const plan = find(world, params['code']);
    const [asset] = plan.assets;
    return {
      mp: {
        mp_code: plan.code,
        mp_name: plan.name,
        mp_asset_code: asset!.code,
        mp_asset_name: asset!.name,
        type_code: plan.type.code,
        type_name: plan.type.name,
        priority_code: plan.priority.code,
        priority_name: plan.priority.name,
        speciality_code: plan.speciality.code,
        speciality_name: plan.speciality.name,
        mp_status: String(plan.status),
        mp_duration: plan.duration,
        mp_period: plan.period,
        mp_period_unit: plan.unit,
        mp_behavior: plan.behavior,
        mp_last_finish_time: plan.last,
        mp_next_date: plan.next,
        mp_preparation: 2,
        mp_responsible: text(plan.responsible),
        cost_center_code: plan.costCenter.code,
        cost_center_name: plan.costCenter.name,
        mp_ff_1: plan.type.code === 'PM' ? 'Yes' : 'No',
        mp_ff_2: plan.code === 'MP-109' ? 'StrlSchG § 88' : '',
        mp_ff_3: '',
      },
      wos: openLinks(ordersOf(world, plan)),
      tasks: plan.assets.map((place) => ({
        asset: text(place),
        asset_task: CHECKLISTS[plan.checklist].map(({ name, reading }, at) => ({
          task_name: name,
          parameter_id: reading ? at + 1 : 0,
        })),
      })),
      user_right: user.rights[21] ?? 0,
    };
  });

  api.get(`${path}/:code/history`, ({ world, params, query }) => ({
    items: page(
      ordersOf(world, find(world, params['code']))
        .filter(({ wo_status }) => wo_status > 7)
        .sort((one, other) => other.wo_finish_time.localeCompare(one.wo_finish_time))
        .map(({ wo_id, wo_name, wo_status, wo_finish_time }) => ({
          id: wo_id,
          name: wo_name,
          status: wo_status,
          time: wo_finish_time,
        })),
      query,
      ['id', 'name'],
    ),
  }));

  /** By hand at a date, or at once to follow a work order that is being done. */
  api.post<Release>(`${path}/:code/release`, ({ world, user, params, body }) => {
    const plan = find(world, params['code']);
    const follows = body.immediate_realease ? findOrder(world, body.wo_previous_wo_id) : undefined;
    if (follows) {
      if (follows.requester !== user) need(user, 42, 2);
      refuseClosed(follows);
    } else {
      needWorkflow(user, 2);
      if (body.mp_next_date === undefined) throw refuse(400, 'The date is missing.');
    }
    const date = clock(body.mp_next_date);
    const wo_schedule_time = follows ? NO_TIME : date === NO_TIME ? world.time() : date;
    const order = createOrder(world, {
      wo_name: plan.name,
      asset: follows?.asset ?? plan.assets[0]!,
      type: plan.type,
      priority: plan.priority,
      speciality: follows?.speciality ?? plan.speciality,
      creator: user,
      wo_schedule_time,
      mp_code: plan.code,
      mp_last_finish_time: plan.last,
      ...(follows && { previous: follows.wo_id }),
    });
    addTasks(world, order, follows ? [order.asset] : plan.assets, CHECKLISTS[plan.checklist]);
    workOrders(world).push(order);
    if (follows) return { wo_id: order.wo_id };
    plan.next = nextDate(plan, wo_schedule_time);
    return { wo_id: order.wo_id, mp_next_date: plan.next };
  });
};
