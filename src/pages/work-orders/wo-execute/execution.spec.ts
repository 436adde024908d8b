import { TestBed } from '@angular/core/testing';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { EamServer } from '../../../providers/server/eam-server';
import { ServiceUrlProvider } from '../../../providers/server/service-url-provider';
import { TaskProvider } from '../../../providers/offline/task-provider';
import { M, offline, openExecution } from '../../../testing/execution';
import type { TaskGroup, WoTask } from '../../../providers/records/work-order-task';
import type { WorkOrderBundle } from '../work-order';
import { WorkOrderExecution } from './execution';
import { WorkOrderCopies } from '../../../providers/offline/work-order-copies';

const WO = `GET ${M}/work_orders/7`;
const task = { wo_task_id: 1, task_result_code: 0 };
const tasks = [{ asset: 'P-1 Pump', asset_task: [task] }] as TaskGroup[];

/** As the list does it. */
const download = async () => {
  const bundle = await TestBed.inject(EamServer).get<WorkOrderBundle>(`${M}/work_orders/7`);
  await TestBed.inject(WorkOrderCopies).keep(7, bundle);
};

describe('WorkOrderExecution', () => {
  it('leaves the tasks of the next work order alone when its own come late', async () => {
    const { fake, execution } = await openExecution({ tasks });
    let answer: (reply: unknown) => void = () => undefined;
    fake.on(WO, () => new Promise((resolve) => (answer = resolve)));
    const loading = execution.display_wo();
    await vi.waitFor(() => expect(fake.seen(WO)).toHaveLength(2));
    execution.leave();
    const next: TaskGroup[] = [];
    TestBed.inject(TaskProvider).task_data = next;
    answer({ wo: execution.wo, tasks });
    await loading;
    expect(TestBed.inject(TaskProvider).task_data).toBe(next);
  });

  /** As if the app had been started again. */
  const reopen = () => TestBed.runInInjectionContext(() => new WorkOrderExecution());
  const result = { task_result_code: 1 };

  it('shows what the device holds until a late answer takes its place, with all that was done meanwhile', async () => {
    const { fake, said } = await openExecution({ tasks });
    await download();
    const taskCtrl = TestBed.inject(TaskProvider);
    // What the server has taken is in the copy, what it hasn't lies over it.
    await taskCtrl.updateTask({ ...task, ...result, wo_id: 7 } as WoTask);
    fake.on('PUT ', offline);
    await taskCtrl.updateStatus(7, 5);

    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    let answer: (reply: unknown) => void = () => undefined;
    const late = vi.fn(() => new Promise((resolve) => (answer = resolve)));
    const { wo } = (await TestBed.inject(WorkOrderCopies).get<WorkOrderBundle>(7))!;
    fake.on(WO, late);
    const execution = reopen();
    const loading = execution.display_wo();
    await vi.waitFor(() => expect(late).toHaveBeenCalled());
    await vi.advanceTimersByTimeAsync(5_000);
    await loading;
    expect(said).toEqual(['(WORK_ORDER_LOADED_OFFLINE)']);
    expect(execution.tasks).toMatchObject([{ asset_task: [result] }]);
    expect(execution.isOnGoing).toBe(true);

    const [shown] = execution.tasks[0].asset_task;
    shown.wo_task_remark = 'being typed';
    const colleague = { ...task, ...result, reading: 47 };
    const none = { attachments: [], spare_parts: [], employees: [], authorization: {}, acceptance: {} };
    answer({ ...none, wo: { ...wo, wo_name: 'Corrected' }, tasks: [{ asset: 'P-1 Pump', asset_task: [colleague] }] });
    await vi.waitFor(() => expect(execution.wo.wo_name).toBe('Corrected'));
    expect(execution.tasks[0].asset_task[0]).toBe(shown);
    expect(shown).toMatchObject({ reading: 47, wo_task_remark: 'being typed' });
    expect(execution.isOnGoing).toBe(true);
  });

  it('takes no work order of another server or user for its own', async () => {
    const { fake, said } = await openExecution();
    await download();
    const copies = TestBed.inject(WorkOrderCopies);
    const { user } = TestBed.inject(AuthProvider).preferences;
    user.user_id = 8;
    expect([copies.any, await copies.get(7)]).toEqual([false, undefined]);
    user.user_id = -1;
    TestBed.inject(ServiceUrlProvider).purl = 'https://other.test';
    fake.on(WO, offline);
    const execution = reopen();
    await execution.display_wo();
    expect([execution.failure, said]).toEqual(['NO_NETWORK', []]);
    expect(await copies.all()).toEqual([]);
  });
});
