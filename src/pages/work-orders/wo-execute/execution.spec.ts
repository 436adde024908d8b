import { TestBed } from '@angular/core/testing';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { EamServer } from '../../../providers/server/eam-server';
import { ServiceUrlProvider } from '../../../providers/server/service-url-provider';
import { TaskProvider } from '../../../providers/offline/task-provider';
import { employee, M, offline, openExecution } from '../../../testing/execution';
import type { TaskGroup, WoTask } from '../../../providers/records/work-order-task';
import { Navigation } from '../../../providers/navigation/navigation';
import type { SparePartLine, WorkOrderBundle } from '../work-order';
import { WorkOrderExecution } from './execution';
import { WorkOrderFiles } from './wo-files';
import { WorkOrderSpareParts } from './wo-spare-parts';
import { WorkedTime } from './worked-time';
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

  it('opens a spare part as the reading under way brings it', async () => {
    const line = { wo_spare_part_id: 1, wo_sp_planned_quantity: 6 } as SparePartLine;
    const { execution } = await openExecution({ spare_parts: [line] });
    Object.assign(execution, { mayWork: true });
    const openModal = vi.spyOn(TestBed.inject(Navigation), 'openModal').mockResolvedValue(line);
    line.wo_sp_planned_quantity = 8;
    void execution.display_wo();
    await TestBed.runInInjectionContext(() => new WorkOrderSpareParts()).openModalSP(execution.spare_parts[0]);
    expect(openModal.mock.calls).toMatchObject([['WoExecuteSparePartPage', { wo_sp_planned_quantity: 8 }]]);
  });

  it('shows the spare parts as they are now when an answer from before comes late', async () => {
    const line = { wo_spare_part_id: 1, sp_code: 'OLD' } as SparePartLine;
    const added = { wo_spare_part_id: 2, sp_code: 'NEW' } as SparePartLine;
    const { fake, execution } = await openExecution({ spare_parts: [line] });
    Object.assign(execution, { mayWork: true });
    const section = TestBed.runInInjectionContext(() => new WorkOrderSpareParts());
    const { wo, authorization, acceptance } = execution;
    const bundle = { wo, authorization, acceptance, tasks: [], attachments: [], employees: [] };
    const answers: ((reply: unknown) => void)[] = [];
    fake.on(WO, () => new Promise((resolve) => answers.push(resolve)));
    fake.on('DELETE ', { data: { rowCount: 1 } });

    let saved: (line: SparePartLine) => void = () => undefined;
    vi.spyOn(TestBed.inject(Navigation), 'openModal').mockReturnValue(new Promise((resolve) => (saved = resolve)));
    const adding = section.openModalSP();
    void execution.display_wo();
    await vi.waitFor(() => expect(answers).toHaveLength(1));
    answers[0]({ ...bundle, spare_parts: [line] });
    await vi.waitFor(() => expect(execution.busy).toBe(false));
    saved(added);
    await adding;
    expect(execution.spare_parts).toMatchObject([line, added]);

    void execution.display_wo();
    await vi.waitFor(() => expect(answers).toHaveLength(2));
    const deleting = section.deleteSP(execution.spare_parts[0]);
    await vi.waitFor(() => expect(answers).toHaveLength(3));
    answers[2]({ ...bundle, spare_parts: [line, added] });
    await vi.waitFor(() => expect(answers).toHaveLength(4));
    answers[3]({ ...bundle, spare_parts: [added] });
    await deleting;
    answers[1]({ ...bundle, spare_parts: [line, added] });
    await vi.waitFor(() => expect(answers).toHaveLength(5));
    answers[4]({ ...bundle, spare_parts: [added] });
    await vi.waitFor(() => expect(execution.busy).toBe(false));
    expect(execution.spare_parts).toMatchObject([added]);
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

  it('shows once what the server has though its answer was lost', async () => {
    const { fake, execution } = await openExecution();
    const taskCtrl = TestBed.inject(TaskProvider);
    const work = TestBed.inject(WorkedTime);
    const files = TestBed.runInInjectionContext(() => new WorkOrderFiles());
    for (const method of ['PUT ', 'POST ']) fake.on(method, offline);
    await work.addMyself(false);
    await taskCtrl.saveFeedback(7, 'a < b');
    await taskCtrl.sync_attachment.add([{ file: 'a.jpg', name: 'a.jpg', ext: 'jpg', page: 'wo', target_id: 7 }], 7);
    const wo_feedback = execution.wo.wo_feedback.replace('&lt;', '&#60;');
    const { authorization, acceptance } = execution;
    const bundle = { tasks: [], spare_parts: [], authorization, acceptance };
    const attachments = [{ id: 1, name: 'a.jpg', ext: 'jpg' }];
    fake.on(WO, { ...bundle, wo: { ...execution.wo, wo_feedback }, attachments, employees: [employee({})] });
    await new Promise((resolve) => setTimeout(resolve, 2));
    await execution.display_wo();
    expect([execution.wo.wo_feedback, work.lines.length, files.waiting]).toEqual([wo_feedback, 1, []]);
    // What goes on out of reach goes on with the line that waits.
    await work.starWorkedTime(work.lines[0]);
    expect(work.lines).toMatchObject([{ wo_employee_id: null, wo_worked_time: expect.stringMatching(/^20/) }]);
  });

  it('is up to date without network after a colleague’s sync on the same device, and after another tab’s', async () => {
    const { fake, execution } = await openExecution();
    await download();
    fake.on('PUT ', offline);
    const taskCtrl = TestBed.inject(TaskProvider);
    await taskCtrl.updateStatus(7, 5);
    await taskCtrl.saveFeedback(7, 'Begun');
    const { user } = TestBed.inject(AuthProvider).preferences;
    const { user_id } = user;
    user.user_id = 8;
    fake.on('PUT ', { data: {} });
    const tab = structuredClone(execution['stored']!);
    await new Promise((resolve) => setTimeout(resolve, 2));
    await taskCtrl.sync();
    user.user_id = user_id;
    // The other tab still holds what it has read before.
    const copies = TestBed.inject(WorkOrderCopies);
    await copies.keep(7, tab);
    expect(taskCtrl.nbToSync()).toBe(0);
    fake.on(WO, offline);
    const reopened = reopen();
    await reopened.display_wo();
    expect(reopened.isOnGoing).toBe(true);
    expect(reopened.wo.wo_feedback).toContain('Begun');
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
