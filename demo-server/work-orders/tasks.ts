import { findParameter } from '../assets/parameters';
import { addReading } from '../assets/readings';
import { A, found, M, need, refuse, type Call, type Area } from '../core/api';
import type { Person } from '../plant/people';
import type { World } from '../plant/world';
import { clock } from '../core/clock';
import { findOrder, findTask, refuseClosed, setStatus, writable } from './access';
import type { Task } from './record';
import { feedbackEntry } from './replies';

interface Result {
  task_result_code: number;
  wo_task_remark: string;
}

/** What a device wrote down: status, task result, feedback and reading. */
interface Status {
  w: number;
  s: number;
  t: string;
}
interface QueuedResult {
  i: number;
  r: string;
  c: number;
  t: string;
}
interface Feedback {
  w: number;
  f: string;
  t: string;
}
interface Reading {
  i: number;
  v: number | string;
  p: string;
  t: string;
}

const setResult = (task: Task, { task_result_code, wo_task_remark }: Result, resultBy: Person, resultAt: string) =>
  Object.assign(task, {
    task_result_code: Number(task_result_code),
    wo_task_remark: wo_task_remark ?? '',
    resultBy,
    resultAt,
  });

function read(world: World, id: unknown, value: number | string, by: Person, time: string) {
  const { order, task } = findTask(world, id);
  refuseClosed(order);
  const parameter = found(task.parameter);
  const { value: reading } = addReading(world, parameter, value, time);
  Object.assign(task, { reading, readBy: by, readAt: time });
  return { reading, limits: parameter.limits };
}

export const tasks: Area = (api) => {
  const path = `${M}/maintenance/work_orders/:id/tasks`;

  /** Without a task: all of the asset that have no result yet. */
  api.put<Result>(path, (call) => {
    const { world, user, query, body } = call;
    const open = writable(call).tasks.filter(
      ({ asset, task_result_code }) => asset.code === query['asset_code'] && !task_result_code,
    );
    for (const task of open) setResult(task, body, user, world.time());
    return { rowCount: open.length };
  });

  const taskOf = (call: Call<unknown>) =>
    found(writable(call).tasks.find(({ wo_task_id }) => wo_task_id === Number(call.params['task'])));
  api.put<Result>(`${path}/:task`, (call) => {
    setResult(taskOf(call), call.body, call.user, call.world.time());
    return { rowCount: 1 };
  });
  api.post<{ wo_task_result: string }>(`${A}/maintenance/work_orders/:id/tasks_freefields/:task`, (call) => {
    taskOf(call).wo_task_result = call.body.wo_task_result;
  });

  /** Also without a task, by who keeps the parameters. */
  api.post<{ parameter_reading_value: number; wo_task_id?: number }>(
    `${M}/assets/parameters/:code/readings`,
    ({ world, user, params, body }) => {
      if (!body.wo_task_id) {
        need(user, 13, 2);
        const { id, time } = addReading(world, findParameter(world, params['code']), body.parameter_reading_value);
        return { id, updated: time };
      }
      const { reading, limits } = read(world, body.wo_task_id, body.parameter_reading_value, user, world.time());
      const [alarmLow = 0, low = 0, high = 0, alarmHigh = 0] = limits;
      const [result_reading, level] =
        reading > alarmHigh
          ? ['alarm_high', alarmHigh]
          : reading < alarmLow
            ? ['alarm_low', alarmLow]
            : reading > high
              ? ['warning_high', high]
              : reading < low
                ? ['warning_low', low]
                : ['', 0];
      return { result_reading, level, wo_issued: 0 };
    },
  );

  api.put<{ d?: Status[]; e?: QueuedResult[]; g?: Feedback[] }>(`${M}/maintenance/sync`, ({ world, user, body }) => {
    const { d: statuses = [], e: results = [], g: feedbacks = [] } = body;
    // All or nothing: the device finds the entry that stands in the way.
    for (const { w, s } of statuses) {
      const order = findOrder(world, w);
      refuseClosed(order);
      if (order.wo_status > 5 && Number(s) < 6) throw refuse(409, `Work order ${w} is already finished.`);
    }
    for (const { i } of results) refuseClosed(findTask(world, i).order);
    for (const { w } of feedbacks) refuseClosed(findOrder(world, w));

    for (const { w, s, t } of statuses) setStatus(findOrder(world, w), Number(s), clock(t));
    for (const { i, r, c, t } of results) {
      setResult(findTask(world, i).task, { task_result_code: c, wo_task_remark: r }, user, clock(t));
    }
    for (const { w, f, t } of feedbacks) findOrder(world, w).wo_feedback += feedbackEntry(user, clock(t), f);
  });

  api.put<{ p: Reading[] }>(`${M}/maintenance/sync_parameters`, ({ world, user, body }) => {
    const readings = body.p;
    for (const { i, v } of readings) {
      const { order, task } = findTask(world, i);
      refuseClosed(order);
      if (!task.parameter || v === '' || Number.isNaN(Number(v))) throw refuse(400, `${v} is not a reading.`);
    }
    for (const { i, v, t } of readings) read(world, i, v, user, clock(t));
  });
};
