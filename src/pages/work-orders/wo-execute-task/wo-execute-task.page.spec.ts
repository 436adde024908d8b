import { TestBed } from '@angular/core/testing';
import type { BasicData } from '../../../providers/records/basic-data';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { OpenPage } from '../../../providers/navigation/open-page';
import { AttachmentProvider } from '../../../providers/records/attachment-provider';
import { TaskProvider } from '../../../providers/offline/task-provider';
import type { WoTask } from '../../../providers/records/work-order-task';
import { FakeServer } from '../../../testing/fake-server';
import { ACTION_DONE, ISSUE_FIXED, NOT_AVAILABLE } from '../tasks/task-result';
import { WoExecuteTaskPage } from './wo-execute-task.page';

const WO = '/tarvo/mobile/api/v1/maintenance/work_orders/7/tasks';
const lost = () => Promise.reject(new TypeError('Failed to fetch'));

const task = (wo_task_id: number, more: Partial<WoTask> = {}): WoTask =>
  ({
    ...{ wo_id: 7, wo_task_id, task_name: `Task ${wo_task_id}`, asset_code: 'P&1', asset_name: 'Pump' },
    ...{ task_result_code: 0, wo_task_remark: '', parameter_id: 0, reading: null, mp_task_attachment: '' },
    ...more,
  }) as WoTask;

describe('WoExecuteTaskPage', () => {
  let server: FakeServer;
  let taskCtrl: TaskProvider;
  let shown: WoTask;
  const dialogs = { alert: vi.fn(), confirm: vi.fn(), close: vi.fn() };

  async function open(tasks: WoTask[]) {
    taskCtrl.task_data = [{ asset: 'P&1 Pump', asset_task: tasks }];
    shown = tasks[0];
    const page = TestBed.createComponent(WoExecuteTaskPage);
    page.autoDetectChanges();
    await page.whenStable();
    return page.componentInstance;
  }

  beforeEach(() => {
    server = new FakeServer().on(`PUT ${WO}`, { data: { rowCount: 1 } });
    TestBed.configureTestingModule({
      providers: [{ provide: OpenPage, useFactory: () => new OpenPage('WoExecuteTaskPage', shown, false) }],
    });
    taskCtrl = TestBed.inject(TaskProvider);
    const dialogCtrl = TestBed.inject(DialogProvider);
    vi.spyOn(dialogCtrl, 'stdAlert').mockImplementation(dialogs.alert.mockReset());
    vi.spyOn(dialogCtrl, 'stdConfirm').mockImplementation(dialogs.confirm.mockReset());
    vi.spyOn(dialogCtrl, 'presentToast').mockResolvedValue();
    vi.spyOn(TestBed.inject(Navigation), 'closePage').mockImplementation(dialogs.close.mockReset());
  });

  it('goes on to the next task, but not from a result that the server refuses', async () => {
    const tasks = [task(1), task(2)];
    const page = await open(tasks);
    server.on(`PUT ${WO}`, { error: { code: 403, message: 'NO_RIGHT' } });
    await page.feedbackTask(ACTION_DONE);
    expect([page.task, tasks[0].task_result_code]).toEqual([tasks[0], 0]);
    expect(dialogs.alert).toHaveBeenCalledOnce();

    server.on(`PUT ${WO}`, lost);
    await page.feedbackTask(ACTION_DONE);
    expect([page.task, tasks[0].task_result_code]).toEqual([tasks[1], ACTION_DONE]);
    await page.feedbackTask(ACTION_DONE);
    expect(taskCtrl.sync_task.entries).toMatchObject([{ i: 1 }, { i: 2 }]);
    expect(dialogs.close).toHaveBeenCalledOnce();
  });

  it('goes on before a slow answer, unless something was typed, and then names the task that was refused', async () => {
    const tasks = [task(1), task(2), task(3)];
    const page = await open(tasks);
    let answer!: (reply: object) => void;
    server.on(`PUT ${WO}`, () => new Promise<object>((resolve) => (answer = resolve)));
    await page.feedbackTask(ACTION_DONE);
    expect([page.task, tasks[0].task_result_code]).toEqual([tasks[1], ACTION_DONE]);
    answer({ error: { code: 403, message: 'Not yours' } });
    await vi.waitFor(() => expect(dialogs.alert).toHaveBeenCalledWith(expect.anything(), 'Task 1: Not yours', 'CLOSE'));
    expect([page.task, tasks[0].task_result_code]).toEqual([tasks[1], 0]);

    tasks[1].wo_task_remark = 'Dry';
    const typed = page.feedbackTask(ACTION_DONE);
    await new Promise((resolve) => setTimeout(resolve, 400));
    expect(page.task).toBe(tasks[1]);
    answer({ data: { rowCount: 1 } });
    await typed;
    expect(page.task).toBe(tasks[2]);
  });

  it.each([
    ['', 2],
    ['alarm_high', 1],
  ])('waits for a reading on its way, and goes on unless it tells "%s"', async (result_reading, next) => {
    const page = await open([task(1, { parameter_id: 3, parameter_code: 'T', reading: 40 }), task(2)]);
    let answer!: (reply: object) => void;
    server.on('POST ', () => new Promise<object>((resolve) => (answer = resolve)));
    const field = document.querySelector<HTMLFormElement>('task-reading form')!;
    field.requestSubmit();
    await vi.waitFor(() => expect(answer).toBeDefined());
    const recording = page.feedbackTask(ACTION_DONE);
    answer({ data: { result_reading, wo_issued: 1 } });
    await recording;
    expect(page.task.wo_task_id).toBe(next);
    expect(dialogs.alert).toHaveBeenCalledTimes(2 - next);
  });

  it('keeps the chosen result until its remark is there', async () => {
    const tasks = [task(1), task(2)];
    const page = await open(tasks);
    await page.feedbackTask(ISSUE_FIXED);
    expect([page.task, page.result]).toEqual([tasks[0], ISSUE_FIXED]);
    tasks[0].wo_task_remark = 'Tightened';
    await page.feedbackTask(page.result);
    expect([page.task, page.result]).toEqual([tasks[1], ACTION_DONE]);
    expect(server.seen('PUT /tasks/1')[0].body).toMatchObject({ task_result_code: 2, wo_task_remark: 'Tightened' });
  });

  it('records nothing on a choice that the server takes back', async () => {
    const choices = {
      mp_task_ff_clickable: 1,
      mp_task_ff_1: 'Dry',
      mp_task_ff_2: 'Leaking',
      wo_task_result: 'mp_task_ff_1',
    };
    TestBed.inject(BasicDataProvider).basic_data = {
      freefields: [{ module: 'eng_mp_task', name: 'mp_task_ff_2', description: 'B' }],
    } as unknown as BasicData;
    const page = await open([task(1, choices), task(2)]);
    server.on(`POST /tarvo/api`, { error: { code: 409, message: 'Not this one' } });
    document.querySelector<HTMLElement>('task-instructions ion-item')!.click();
    await page.feedbackTask(ACTION_DONE);
    expect(dialogs.alert).toHaveBeenCalledOnce();
    expect(server.seen('PUT /tasks')).toEqual([]);
    expect(page.task.wo_task_result).toBe('mp_task_ff_1');
    await page.feedbackTask(ACTION_DONE);
    expect(page.task.wo_task_id).toBe(2);
  });

  it('takes the photo that a task demands before its result', async () => {
    const takePicture = vi.spyOn(TestBed.inject(AttachmentProvider), 'takePicture').mockResolvedValue(undefined);
    const upload = vi.spyOn(taskCtrl, 'uploadFile').mockResolvedValue(undefined);
    const page = await open([task(1, { mp_task_req_pic: 1 }), task(2)]);
    await page.feedbackTask(ACTION_DONE);
    expect(dialogs.alert).toHaveBeenCalledWith('ALERT', 'PICTURE_REQUIRED', 'CLOSE');
    expect(server.requests).toEqual([]);

    takePicture.mockResolvedValue('pump.jpg');
    await page.feedbackTask(ACTION_DONE);
    expect(upload).toHaveBeenCalledWith(expect.objectContaining({ file: 'pump.jpg', target_id: 1, source: 1 }), 7);
    expect(page.task.wo_task_id).toBe(2);
  });

  it('applies "not available" to all that is open on the asset, without network too', async () => {
    const tasks = [task(1), task(2, { task_result_code: 1 }), task(3), task(4, { asset_code: 'P' })];
    const page = await open(tasks);
    server.on(`PUT ${WO}`, lost);
    dialogs.confirm.mockResolvedValue(true);
    await page.feedbackTask(NOT_AVAILABLE);
    expect(tasks.map(({ task_result_code }) => task_result_code)).toEqual([4, 1, 4, 0]);
    expect(taskCtrl.sync_task.entries).toMatchObject([
      { i: 1, c: 4 },
      { i: 3, c: 4 },
    ]);
    expect(dialogs.close).toHaveBeenCalledOnce();
  });
});
