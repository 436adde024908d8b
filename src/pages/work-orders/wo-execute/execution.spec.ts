import { TestBed } from '@angular/core/testing';
import { EamServer } from '../../../providers/eam-server';
import { ServiceUrlProvider } from '../../../providers/service-url-provider';
import { TaskProvider } from '../../../providers/task-provider';
import { M, offline, openExecution } from '../../../testing/execution';
import type { TaskGroup } from '../../../providers/work-order-task';
import type { WorkOrderBundle } from '../work-order';
import { WorkOrderCopies } from '../work-order-copies';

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

  it('shows what the device holds when nothing answers, with all that was done on it', async () => {
    const { fake, said, execution } = await openExecution({ tasks });
    await download();
    // The server has taken it, so it doesn't wait in a queue.
    execution.tasks[0].asset_task[0].task_result_code = 1;
    await execution.keepCopy();
    execution.leave();

    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    const silence = vi.fn(() => new Promise(() => undefined));
    fake.on(WO, silence);
    const loading = execution.display_wo();
    await vi.waitFor(() => expect(silence).toHaveBeenCalled());
    await vi.advanceTimersByTimeAsync(5_000);
    await loading;
    expect(said).toEqual(['(WORK_ORDER_LOADED_OFFLINE)']);
    expect(execution.tasks).toMatchObject([{ asset_task: [{ task_result_code: 1 }] }]);
  });

  it('takes no other server’s work order for its own', async () => {
    const { fake, said, execution } = await openExecution();
    await download();
    TestBed.inject(ServiceUrlProvider).purl = 'https://other.test';
    fake.on(WO, offline);
    await execution.display_wo();
    expect(said).toEqual(['(NO_NETWORK)']);
    expect(await TestBed.inject(WorkOrderCopies).all()).toEqual([]);
  });
});
