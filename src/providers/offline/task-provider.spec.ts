import { TestBed } from '@angular/core/testing';
import { RequestFailure } from '../server/request-failure';
import { FakeServer, SeenRequest } from '../../testing/fake-server';
import { AuthProvider } from '../session/auth-provider';
import type { Attachment, AttachmentUpload } from '../records/attachment';
import { AttachmentProvider } from '../records/attachment-provider';
import { DeviceStorage } from '../device-storage';
import { DialogProvider } from '../dialog-provider';
import { EamServer } from '../server/eam-server';
import type { NewWorkOrder } from './new-work-order';
import { ServiceUrlProvider } from '../server/service-url-provider';
import { SessionEnd } from '../session/session-end';
import type { TaskProvider } from './task-provider';
import { restart } from '../../testing/restart';
import type { WoTask } from '../records/work-order-task';

const M = '/tarvo/mobile/api/v1';
const WO = `${M}/maintenance/work_orders`;
const offline = () => Promise.reject(new TypeError('Failed to fetch'));
const refusal = (message: string, code = 400) => ({ error: { code, message } });
const t = '2026-03-01 08:00:00';
const result = (i: number) => ({ i, r: '', c: 1, t });
const reading = (i: number, v = '1') => ({ i, v, p: 'P1', t, synced: false }) as const;
const photo = (file: string) => ({ file, page: 'wo', target_id: 7, source: 1, ext: 'jpg', name: file }) as const;
const patch = (field: string, value: string) => ({ type: 'patch', wo_id: 7, data: { field, value } }) as const;

const pump: NewWorkOrder = {
  asset_code: 'P-1',
  wo_previous_wo_id: 0,
  wo_project_id: 0,
  wo_name: 'Pump leaks',
  wo_type_id: 1,
  wo_priority_id: 1,
  wo_speciality_id: 3,
  wo_responsible_id: null,
  wo_failure_time: '2026-03-01T08:00:00.000',
  wo_schedule_time: '',
  wo_target_time: '',
  wo_failure_mode_id: null,
  timestamp: 7,
  attachments: [{ name: 'leak.jpg', ext: 'jpg', source: 1 }],
  wo_feedback: '',
};

/** Whatever the app did, as the server holds it: the same edit sent again changes nothing, all else is there anew. */
class Plant {
  readonly written = new Set<string>();
  readonly files: string[] = [];
  /** Work orders are made, but their replies don't arrive. */
  repliesAreLost = false;
  private readonly created: NewWorkOrder[] = [];

  constructor(fake: FakeServer) {
    fake.on(`PUT ${M}/maintenance/sync`, ({ body }: SeenRequest) => {
      for (const [kind, entries] of Object.entries(body as Record<string, object[]>)) {
        for (const entry of entries) this.written.add(kind + JSON.stringify(entry));
      }
      return { data: {} };
    });
    fake.on(`PATCH ${WO}`, (request: SeenRequest) => this.write(request));
    fake.on(`POST ${WO}/`, (request: SeenRequest) => this.write(request));
    fake.on(`POST ${WO}`, ({ path, body }: SeenRequest) => {
      if (path !== WO) return this.write({ path, body });
      this.created.push(body as NewWorkOrder);
      if (this.repliesAreLost) throw new TypeError('Failed to fetch');
      return { data: { id: 99 + this.created.length } };
    });
    fake.on(`GET ${WO}`, ({ path }: SeenRequest) => {
      const rows = this.created.map(({ wo_name: name, asset_code }, at) => ({ id: 100 + at, name, asset_code }));
      if (path === WO) return { data: { items: rows } };
      const files = this.files.filter((file) => file.startsWith(`${path.split('/').at(-1)}/`));
      const attachments = files.map((file, id) => ({ id, name: file.split('/')[1], ext: 'jpg' }));
      return { wo: { wo_status: 3, wo_feedback: '' }, tasks: [], employees: [], attachments };
    });
  }

  get workOrders(): number {
    return this.created.length;
  }

  private write({ path, body }: Pick<SeenRequest, 'path' | 'body'>) {
    this.written.add(path + JSON.stringify(body));
    return { data: { id: this.written.size } };
  }
}

describe('TaskProvider', () => {
  let fake: FakeServer;
  let plant: Plant;
  let taskCtrl: TaskProvider;
  let upload: (file: AttachmentUpload) => Attachment;
  let discarded: string[];
  let alerts: string[];
  let toasts: string[];

  beforeEach(async () => {
    fake = new FakeServer();
    plant = new Plant(fake);
    upload = ({ file, target_id }) => {
      plant.files.push(`${target_id}/${file}`);
      return { id: 1, name: file, ext: 'jpg' };
    };
    discarded = [];
    TestBed.overrideProvider(AttachmentProvider, {
      useValue: {
        uploadAttachmentNew: async (file: AttachmentUpload) => upload(file),
        discard: async (file: string) => discarded.push(file),
      },
    });
    alerts = [];
    toasts = [];
    const dialogCtrl = TestBed.inject(DialogProvider);
    vi.spyOn(dialogCtrl, 'stdAlert').mockImplementation(async (_, message) => !!alerts.push(message) as true);
    vi.spyOn(dialogCtrl, 'presentToast').mockImplementation(async (text) => void toasts.push(text));
    taskCtrl = await restart();
  });

  it('keeps writes of the same instant, also before the stored ones are back', async () => {
    await taskCtrl.sync_task.add([result(1)]);
    taskCtrl = await restart();
    await Promise.all([taskCtrl.sync_task.add([result(2)]), taskCtrl.sync_task.add([result(3)])]);
    const again = await restart();
    expect(again.sync_task.entries.map(({ i }) => i)).toEqual([1, 2, 3]);
    expect(again.nbToSync()).toBe(3);
  });

  it('sends everything once, wherever the app is killed', async () => {
    const storage = TestBed.inject(DeviceStorage);
    const update = storage.update.bind(storage);
    const signature = 'data:image/png;base64,AA';
    let runs = 0;
    for (let survived = 0, finished = false; !finished; survived++) {
      runs++;
      const wo = { ...pump, timestamp: runs, wo_worked_hour: '1:30', authorisationImage: signature };
      plant.written.clear();
      plant.files.length = 0;
      taskCtrl = await restart();
      await taskCtrl.sync_new_wo.add([wo]);
      await taskCtrl.sync_status.add([{ w: 7, s: 5, t }]);
      await taskCtrl.sync_task.add([result(1), result(2)]);
      await taskCtrl.sync_attachment.add([photo('a.jpg')]);
      await taskCtrl.sync_fa.add([patch('wo_downtime', '1:00'), patch('wo_prod_losses', '2:00')]);

      let writes = 0;
      const killed = new Promise<void>((resolve) =>
        vi.spyOn(storage, 'update').mockImplementation((key, change) => {
          if (writes++ < survived) return update(key, change);
          resolve();
          return new Promise(() => undefined);
        }),
      );
      finished = await Promise.race([killed.then(() => false), taskCtrl.sync().then(() => true)]);
      // The killed app does nothing more.
      TestBed.inject(EamServer).endSession();
      TestBed.inject(SessionEnd).run();
      vi.mocked(storage.update).mockImplementation(update);

      taskCtrl = await restart();
      await taskCtrl.sync();
      expect(taskCtrl.nbToSync() + taskCtrl.sync_new_wo.length).toBe(0);
      expect(plant.workOrders).toBe(runs);
      expect(plant.files).toHaveLength(2);
      // A status, two tasks, two fields; of the new work order its hours and signature.
      expect(plant.written.size, [...plant.written].join('\n')).toBe(7);
    }
    expect(runs).toBeGreaterThan(10);
  });

  it('sends what earlier versions have kept', async () => {
    const storage = TestBed.inject(DeviceStorage);
    const { queued, ...plain } = { ...patch('wo_downtime', '1:00'), queued: undefined };
    const old = { queued: { server: TestBed.inject(ServiceUrlProvider).purl, employee_id: 9 } };
    await storage.set('sync_status', [{ w: 7, s: 5, t }]);
    await storage.set('sync_task', [result(1), { ...result(2), ...old }]);
    await storage.set('sync_fa', [plain, { ...patch('wo_prod_losses', '2:00'), ...old }]);
    await storage.set('sync_new_wo', [{ ...pump, wo_feedback: '' }]);
    taskCtrl = await restart();
    expect(taskCtrl.nbToSync()).toBe(5);
    await taskCtrl.sync_task.add([result(3)], 7);
    taskCtrl = await restart();
    expect(taskCtrl.sync_task.entries.map(({ i }) => i)).toEqual([1, 2, 3]);

    await taskCtrl.sync();
    expect([taskCtrl.nbToSync(), taskCtrl.sync_new_wo.length, plant.workOrders]).toEqual([0, 0, 1]);
    expect(plant.written.size).toBe(6);
    expect(await storage.get('sync_task')).toEqual([]);
  });

  it('finds the refused entry in a batch, says why, and sends all others', async () => {
    await taskCtrl.sync_task.add([...Array.from({ length: 85 }, (_, i) => result(i))]);
    await taskCtrl.sync_fa.add([patch('wo_downtime', 'x'), patch('wo_prod_losses', '1:00')]);
    const taken: number[] = [];
    fake.on(`PUT ${M}/maintenance/sync`, ({ body }: SeenRequest) => {
      const ids = (body as { e: { i: number }[] }).e.map(({ i }) => i);
      if (ids.includes(33)) return refusal('TASK_CLOSED');
      taken.push(...ids);
      return { data: {} };
    });
    fake.on(`PATCH ${WO}/7`, ({ body }: SeenRequest) =>
      (body as { value: string }).value === 'x' ? Response.json(refusal('NO_TIME'), { status: 400 }) : { data: {} },
    );
    await taskCtrl.sync();
    expect(taken.sort((a, b) => a - b)).toEqual(Array.from({ length: 85 }, (_, i) => i).filter((i) => i !== 33));
    expect(taskCtrl.sync_task.entries).toMatchObject([{ i: 33, queued: { refusal: 'TASK_CLOSED' } }]);
    expect(taskCtrl.sync_fa.entries).toMatchObject([{ data: { value: 'x' } }]);
    expect(alerts).toEqual(['CANNOT_SYNC\nTASK_CLOSED\nNO_TIME']);
    expect(fake.seen('PUT /sync').length).toBeLessThan(20);
  });

  it('renews an expired login and goes on; without a new one it stops', async () => {
    const auth = TestBed.inject(AuthProvider);
    auth.currentUser = { user_email: 'a', user_password: 'b' };
    auth.token = 'old';
    fake.on(`POST ${M}/login`, { data: { jwt: 'new' } });
    fake.on(`PATCH ${WO}`, ({ headers }: SeenRequest) =>
      headers['Authorization'] === 'Bearer new' ? { data: {} } : refusal('SESSION_EXPIRED', 401),
    );
    await taskCtrl.sync_task.add([result(1)]);
    await taskCtrl.sync_fa.add([patch('a', '1'), patch('b', '2')]);
    await taskCtrl.sync();
    expect(alerts).toEqual(['SUCCESSFULLY_SYNCED']);
    expect(fake.seen('PUT /sync')).toHaveLength(1);

    auth.token = 'old';
    fake.on(`POST ${M}/login`, refusal('WRONG_PASSWORD'));
    await taskCtrl.sync_fa.add([patch('a', '1'), patch('b', '2')]);
    await taskCtrl.sync();
    expect(alerts).toEqual(['SUCCESSFULLY_SYNCED', 'CANNOT_SYNC']);
    expect(taskCtrl.nbToSync()).toBe(2);
  });

  it('keeps a photo that the server fails on, and one that is gone, without holding up the rest', async () => {
    await taskCtrl.sync_attachment.add([photo('fault.jpg'), photo('gone.jpg'), photo('good.jpg')]);
    await taskCtrl.sync_fa.add([patch('a', '1')]);
    const working = upload;
    upload = (file) => {
      if (file.file === 'fault.jpg') throw new RequestFailure({ status: 500, body: '<html>' });
      if (file.file === 'gone.jpg') throw new Error('NOT_FOUND');
      return working(file);
    };
    await taskCtrl.sync();
    expect(taskCtrl.sync_attachment.entries.map(({ file }) => file)).toEqual(['fault.jpg', 'gone.jpg']);
    expect(discarded).toEqual(['good.jpg']);
    expect(alerts).toEqual(['CANNOT_SYNC\nHTTP 500\nNOT_FOUND']);
    expect(taskCtrl.sync_fa).toHaveLength(0);
  });

  it('sends all else while a photo finds no answer, and names it', async () => {
    await taskCtrl.sync_attachment.add([photo('large.jpg')]);
    await taskCtrl.sync_fa.add([patch('a', '1')]);
    upload = () => {
      throw new RequestFailure({ timedOut: true });
    };
    await taskCtrl.sync();
    expect(alerts).toEqual(['CANNOT_SYNC\nlarge.jpg']);
    expect([taskCtrl.sync_fa.length, taskCtrl.sync_attachment.length]).toEqual([0, 1]);
  });

  it.each([
    ['no network', offline],
    ['a gateway without its server', new Response('', { status: 503 })],
    ['the login page of a hotel', new Response('<html>')],
  ])('stops at the first request on %s', async (_, answer) => {
    await taskCtrl.sync_fa.add([patch('a', '1'), patch('b', '2')]);
    fake.on(`PATCH ${WO}`, answer);
    await taskCtrl.sync();
    expect(fake.requests).toHaveLength(1);
    expect(taskCtrl.nbToSync()).toBe(2);
    expect(alerts).toEqual(['CANNOT_SYNC']);
  });

  it('runs once for a double tap, and keeps what is changed while a request is out', async () => {
    await taskCtrl.sync_reading.add([reading(1)]);
    const line = { timestamp: 5, employee_id: 9, wo_worked_hour: null as string | null };
    await taskCtrl.sync_fa.add([{ type: 'employee', wo_id: 7, data: line }]);
    const sent: unknown[] = [];
    fake.on(`PUT ${M}/maintenance/sync_parameters`, async ({ body }: SeenRequest) => {
      sent.push(...(body as { p: { v: string }[] }).p.map(({ v }) => v));
      if (sent.length === 1) await taskCtrl.sync_reading.add([reading(1, '2')]);
      return { data: {} };
    });
    fake.on(`POST ${WO}/7/employees`, async ({ body }: SeenRequest) => {
      sent.push(body);
      line.wo_worked_hour = '2:00';
      if (sent.length === 3) await taskCtrl.sync_fa.add([{ type: 'employee', wo_id: 7, data: line }]);
      return { data: { id: 44 } };
    });
    await Promise.all([taskCtrl.sync(), taskCtrl.sync(), taskCtrl.syncQueue('sync_reading')]);
    expect(sent).toEqual([
      '1',
      '2',
      { timestamp: 5, employee_id: 9, wo_worked_hour: null },
      { timestamp: 5, employee_id: 9, wo_worked_hour: '2:00', wo_employee_id: 44 },
    ]);
    expect(alerts).toEqual(['SUCCESSFULLY_SYNCED']);
  });

  it('sends nothing to another server, and hours for the one who worked them', async () => {
    const serviceURL = TestBed.inject(ServiceUrlProvider);
    const auth = TestBed.inject(AuthProvider);
    await serviceURL.ready;
    const home = serviceURL.purl;
    auth.preferences.user.id = 9;
    await taskCtrl.sync_new_wo.add([{ ...pump, timestamp: 1, wo_worked_hour: '2:00' }]);
    serviceURL.purl = 'https://other.test';
    auth.preferences.user.id = 10;
    await taskCtrl.sync_task.add([result(1)]);
    await taskCtrl.sync();
    expect(plant.workOrders).toBe(0);
    expect([...plant.written]).toHaveLength(1);

    taskCtrl = await restart();
    serviceURL.purl = home;
    await taskCtrl.sync();
    expect(fake.seen('POST /employees')[0].body).toMatchObject({ employee_id: 9, wo_worked_hour: '2:00' });
    expect(taskCtrl.sync_new_wo).toHaveLength(0);
  });

  it.each([
    ['sends it in its place', [true], 1, 0],
    ['gives it up', [false, true], 0, 0],
    ['leaves it for later', [false, false], 0, 1],
  ])('asks about a text that was stopped by a colleague’s, and the user %s', async (_, answers, sent, left) => {
    await taskCtrl.sync_task.add([result(1)], 7);
    Object.assign(taskCtrl.sync_task.entries[0].queued, { isStopped: true, task_name: 'Left bearing' });
    const ask = vi.spyOn(TestBed.inject(DialogProvider), 'stdConfirm');
    for (const answer of answers) ask.mockResolvedValueOnce(answer);
    await taskCtrl.sync();
    expect(ask.mock.calls[0][1]).toContain('Left bearing');
    expect([plant.written.size, taskCtrl.nbToSync(), ask.mock.calls.length]).toEqual([sent, left, answers.length]);
    expect(alerts).toEqual(left ? [] : ['SUCCESSFULLY_SYNCED']);
  });

  it.each<[what: string, edit: object, theirs: unknown, shown: string]>([
    [
      'hours',
      { type: 'employee', data: { employee_name: 'Jo' }, changed: ['wo_worked_time', 'wo_worked_hour'] },
      ['2026-01-02T08:00', '00:20'],
      'WORKED_TIME: 02.01. 08:00, WORKED_HOURS: 00:20',
    ],
    ['a choice', { type: 'wo_task_result', data: { wo_task_id: 1 } }, ['mp_task_ff_3', 'Dry'], 'Dry'],
    ['a signature', { type: 2 }, [6, 'E9 Jo'], 'E9 Jo'],
  ])('shows %s of a colleague as the screens do', async (_, edit, theirs, shown) => {
    TestBed.inject(AuthProvider).preferences.time_format = 'DD.MM. HH:mm';
    await taskCtrl.sync_fa.add([{ wo_id: 7, ...edit } as never]);
    Object.assign(taskCtrl.sync_fa.entries[0].queued, { isStopped: true, theirs });
    const dialogCtrl = TestBed.inject(DialogProvider);
    vi.spyOn(dialogCtrl, 'stdConfirm').mockResolvedValue(false);
    const text = vi.spyOn(dialogCtrl, 'text').mockImplementation((key) => key);
    await taskCtrl.sync();
    expect(text).toHaveBeenCalledWith('SEND_OVER_CHANGE', expect.objectContaining({ theirs: shown }));
  });

  it('sends nothing more once the session has ended', async () => {
    await taskCtrl.sync_fa.add([patch('a', '1'), patch('b', '2')]);
    fake.on(`PATCH ${WO}`, () => {
      TestBed.inject(SessionEnd).run();
      return { data: {} };
    });
    await taskCtrl.sync();
    expect(fake.requests).toHaveLength(1);
    expect(taskCtrl.nbToSync()).toBeGreaterThan(0);
    expect(alerts).toEqual([]);
  });

  it('sends a thousand edits with growing progress and room for the screen', async () => {
    await taskCtrl.sync_task.add([...Array.from({ length: 700 }, (_, i) => result(i))]);
    await taskCtrl.sync_fa.add([...Array.from({ length: 300 }, (_, i) => patch(`field${i}`, '1'))]);
    const storage = TestBed.inject(DeviceStorage);
    const update = storage.update.bind(storage);
    const totals = new Set<unknown>();
    vi.spyOn(storage, 'update').mockImplementation((key, change) => {
      totals.add(taskCtrl.progress?.total);
      return update(key, change);
    });
    const seen: number[] = [];
    let [last, longest] = [performance.now(), 0];
    const frames = setInterval(() => {
      const now = performance.now();
      [longest, last] = [Math.max(longest, now - last), now];
      const { progress } = taskCtrl;
      if (progress) seen.push(progress.done / progress.total);
    }, 10);
    await taskCtrl.sync();
    clearInterval(frames);
    expect(plant.written.size).toBe(1000);
    expect([...totals]).toEqual([1000]);
    expect(seen.length).toBeGreaterThan(3);
    expect(seen).toEqual([...seen].sort((a, b) => a - b));
    expect(longest).toBeLessThan(500);
  });

  describe('an edit that is made online', () => {
    const task = { wo_id: 7, wo_task_id: 1, asset_code: 'A&B', task_result_code: 4, wo_task_remark: 'off' } as WoTask;
    const path = `PUT ${WO}/7/tasks/`;

    it('is on the device until the server has it, and outdates the one that waits', async () => {
      await taskCtrl.sync_task.add([result(1)]);
      let kept: TaskProvider | undefined;
      fake.on(path, async () => {
        kept = await restart();
        expect(taskCtrl.nbToSync()).toBe(1);
        return { data: {} };
      });
      expect(await taskCtrl.updateTask(task)).toEqual({ data: {} });
      expect(kept?.sync_task.entries).toMatchObject([{ c: 1 }, { c: 4 }]);
      expect(taskCtrl.nbToSync()).toBe(0);
    });

    it('waits without network or session in the place of an older one, but not after a refusal', async () => {
      fake.on('PUT ', offline);
      await taskCtrl.updateTask({ ...task, task_result_code: 1 });
      await taskCtrl.sync_task.add([result(2)]);
      expect(await taskCtrl.updateTask(task)).toBeUndefined();
      expect(taskCtrl.sync_task.entries).toMatchObject([{ i: 2 }, { i: 1, c: 4 }]);
      expect(toasts).toEqual(['NO_NETWORK']);
      // What waits goes first.
      fake.on('PUT ', { data: {} }).on(path, refusal('TASK_CLOSED'));
      await expect(taskCtrl.updateTask({ ...task, wo_task_id: 3 })).rejects.toMatchObject({ message: 'TASK_CLOSED' });
      expect(taskCtrl.nbToSync()).toBe(0);
      fake.on(path, refusal('SESSION_EXPIRED', 401));
      await expect(taskCtrl.updateTask({ ...task, wo_task_id: 3 })).rejects.toMatchObject({ code: 401 });
      expect(taskCtrl.nbToSync()).toBe(1);
    });

    it('gives an asset’s open tasks one result, and queues each without network', async () => {
      const others = [
        { ...task, wo_task_id: 2, task_result_code: '0' },
        { ...task, wo_task_id: 3, task_result_code: 1 },
      ];
      taskCtrl.task_data = [{ asset: 'A&B Pump', asset_task: [task, ...others] }];
      fake.on(path, async () => {
        // An app that is killed now still knows.
        const restarted = await restart();
        expect(restarted.sync_task.entries).toMatchObject([{ i: 2, c: 4 }]);
        return offline();
      });
      await taskCtrl.setEqpNotAvailable(task);
      expect(fake.requests[0].query).toEqual({ asset_code: 'A&B' });
      expect(taskCtrl.sync_task.entries).toMatchObject([{ i: 2, c: 4, r: 'off' }]);
      expect(others.map(({ task_result_code }) => task_result_code)).toEqual([4, 1]);
      expect([taskCtrl.getNextTask('1'), taskCtrl.getNextTask(3), taskCtrl.getNextTask(8)]).toEqual([
        others[0],
        false,
        undefined,
      ]);
    });
  });

  it('goes on when the device is full, and says so once', async () => {
    const storage = TestBed.inject(DeviceStorage);
    vi.spyOn(storage, 'update').mockRejectedValue(new DOMException('No room', 'QuotaExceededError'));
    const field = (value: string) => taskCtrl.saveEdit(patch('wo_downtime', value));
    expect(await field('1:00')).toMatchObject({ data: {} });
    fake.on(`PATCH ${WO}`, offline);
    expect(await field('2:00')).toBeUndefined();
    expect(taskCtrl.sync_fa.entries).toMatchObject([{ data: { value: '2:00' } }]);
    expect(alerts).toEqual(['NOT_KEPT_ON_DEVICE']);

    vi.mocked(storage.update).mockRestore();
    fake.on(`PATCH ${WO}`, { data: {} });
    await taskCtrl.sync();
    expect(taskCtrl.nbToSync()).toBe(0);
  });

  it('creates a work order with its files, and once when the reply is lost', async () => {
    expect(await taskCtrl.createWorkOrder(pump, true)).toBe(100);
    await vi.waitFor(() => expect(plant.files).toEqual(['100/leak.jpg']));
    const [{ body }] = fake.seen('POST /work_orders');
    expect(body).toMatchObject({ timestamp: 7, wo_impact_function: '' });
    expect(body).not.toHaveProperty('attachments');
    expect((body as NewWorkOrder).wo_failure_time).toMatch(/^2026-03-01T08:00:00(Z|[+-]\d\d:\d\d)$/);

    plant.repliesAreLost = true;
    const valve = { ...pump, wo_asset_name: 'Valve', timestamp: 8 };
    expect(await taskCtrl.createWorkOrder(valve, false)).toBeUndefined();
    expect(taskCtrl.sync_new_wo.entries).toMatchObject([valve]);
    expect(taskCtrl.nbToSync()).toBe(0);
    expect(toasts).toEqual(['NO_NETWORK']);

    plant.repliesAreLost = false;
    await taskCtrl.sync();
    expect(taskCtrl.sync_new_wo).toHaveLength(0);
    expect(plant.workOrders).toBe(2);
    expect(plant.files).toEqual(['100/leak.jpg', '101/leak.jpg']);
  });

  it('lets a new work order be worked on as soon as its screen has let go, and creates it once', async () => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
    const { fetch } = globalThis;
    // It arrives, and is never answered.
    vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
      const abandoned = new Promise<never>((_, reject) => init.signal!.addEventListener('abort', reject));
      const answer = await fetch(url, init);
      return init.method === 'POST' ? abandoned : answer;
    });
    const creating = taskCtrl.createWorkOrder({ ...pump, attachments: [] }, false);
    await vi.waitFor(() => expect(plant.workOrders).toBe(1));
    await vi.advanceTimersByTimeAsync(5_000);
    expect(await creating).toBeUndefined();
    const [entry] = taskCtrl.sync_new_wo;
    expect(await taskCtrl.canOpen(entry)).toBe(true);
    entry.wo_downtime = '1:00';

    vi.stubGlobal('fetch', fetch);
    await taskCtrl.sync();
    expect(plant.workOrders).toBe(1);
    expect([...plant.written].join()).toContain('{"field":"wo_downtime","value":"1:00"}');
  });

  it('keeps the screen waiting only once while nothing answers', async () => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
    vi.stubGlobal('fetch', () => new Promise(() => undefined));
    const released = vi.fn();
    void taskCtrl.saveFeedback(7, 'First').then(released);
    await vi.advanceTimersByTimeAsync(4_000);
    expect(released).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(1_000);
    expect(released).toHaveBeenCalledTimes(1);
    void taskCtrl.saveFeedback(7, 'Second').then(released);
    await vi.advanceTimersByTimeAsync(1_000);
    expect(released).toHaveBeenCalledTimes(2);
    expect(taskCtrl.sync_feedback).toHaveLength(2);
  });

  it('keeps waiting on a slow line, on which a new work order takes several answers', async () => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'], shouldAdvanceTime: true });
    const { fetch } = globalThis;
    vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
      await new Promise((resolve) => setTimeout(resolve, 4_000));
      return fetch(...request);
    });
    const creating = taskCtrl.createWorkOrder(pump, true);
    for (let time = 0; time < 9_000; time += 250) await vi.advanceTimersByTimeAsync(250);
    expect(await creating).toBe(100);
    expect(toasts).toEqual([]);
  });

  it('gives up a start that comes after a colleague’s finish, but asks about one after a hold', async () => {
    const ask = vi.spyOn(TestBed.inject(DialogProvider), 'stdConfirm').mockResolvedValue(false);
    for (const [wo_status, left] of [
      [4, 1],
      [6, 0],
    ]) {
      fake.on(`GET ${WO}`, { wo: { wo_status, wo_feedback: '' }, tasks: [], employees: [], attachments: [] });
      await taskCtrl.sync_status.add([{ w: 7, s: 5, t }]);
      const [{ queued }] = taskCtrl.sync_status.entries;
      // It was tried before, and nobody knows whether it has arrived.
      Object.assign(queued, { seen: ['3'], before: [] });
      await taskCtrl.sync();
      expect([taskCtrl.nbToSync(), ask.mock.calls.length]).toEqual([left, 2 * left]);
      expect(fake.seen('PUT /sync')).toEqual([]);
      ask.mockClear();
      await taskCtrl.sync_status.clear();
    }
    expect(alerts).toEqual(['CANNOT_SYNC\nWO_IS_ALREADY_FINISHED']);
  });

  it('changes the line that was made while its form was open, and adds no other', async () => {
    const line = { timestamp: 5, employee_id: 9, wo_employee_id: null, wo_worked_hour: '1:00' };
    await taskCtrl.saveEdit({ type: 'employee', wo_id: 7, data: line });
    await taskCtrl.saveEdit({ type: 'employee', wo_id: 7, data: { ...line, wo_worked_hour: '2:00' } });
    const sent = fake.seen('POST /employees').map(({ body }) => (body as typeof line).wo_employee_id);
    expect(sent).toEqual([null, 1]);
  });
});
