import type { TaskGroup } from '../../../providers/records/work-order-task';
import { skipsOpenTask } from './task-order';

const group = (...tasks: [id: number, result: number | string][]) =>
  ({ asset_task: tasks.map(([wo_task_id, task_result_code]) => ({ wo_task_id, task_result_code })) }) as TaskGroup;

const groups = [group([1, 1], [2, '0']), group([3, 0], [4, 0])];
const [first, second] = groups.map(({ asset_task }) => asset_task);

it.each([
  ['an earlier one on another asset is open', second[0], '1', true],
  ['only later ones are open', first[1], '1', false],
  ['no order is asked for', second[0], '0', false],
  ['the type is in the list', second[0], 'PM,INS', true],
  ['the type is not in the list', second[0], 'PM, INS', false],
])('tasks in their order: %s', (_, task, config_47, isRefused) => {
  expect(skipsOpenTask(task, groups, 'INS', config_47)).toBe(isRefused);
});
