import { TestBed } from '@angular/core/testing';
import { Navigation } from '../../../providers/navigation/navigation';
import type { WoTask } from '../../../providers/records/work-order-task';
import { openExecution } from '../../../testing/execution';
import { ACTION_DONE } from '../tasks/task-result';
import { TaskOpener } from './task-opener';

describe('A tick in the list of tasks', () => {
  it.each<[what: string, site: string, task: Partial<WoTask>, opens: boolean]>([
    ['is the result', '', {}, false],
    ['leads to the photo that the task takes', '', { mp_task_req_pic: 1 }, true],
    ['leads to the photo that each task of the site takes', '1', {}, true],
    ['leads to the photo that work of this type takes', 'BD', {}, true],
    ['is the result of work of another type', 'REP', {}, false],
  ])('%s', async (_, site, more, opens) => {
    const task = { wo_id: 7, wo_task_id: 1, task_result_code: 0, parameter_id: 0, ...more } as WoTask;
    const tasks = [{ asset: 'P-1 Pump', asset_task: [task] }];
    const { fake } = await openExecution({ wo: { wo_status: 5 }, tasks, config: { 55: site } });
    const openModal = vi.spyOn(TestBed.inject(Navigation), 'openModal').mockResolvedValue(undefined);
    await TestBed.runInInjectionContext(() => new TaskOpener()).feedbackTask(ACTION_DONE, task);
    expect(openModal.mock.calls).toEqual(opens ? [['WoExecuteTaskPage', task]] : []);
    expect(fake.seen('PUT /tasks/1')).toHaveLength(opens ? 0 : 1);
  });
});
