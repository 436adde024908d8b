import { createEnvironmentInjector, EnvironmentInjector, runInInjectionContext } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { DeviceFiles } from '../../../platform/device-files';
import { AttachmentProvider } from '../../../providers/records/attachment-provider';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { DataServiceProvider } from '../../../providers/server/data-service-provider';
import { DeviceStorage } from '../../../providers/device-storage';
import { DialogProvider } from '../../../providers/dialog-provider';
import { EamServer } from '../../../providers/server/eam-server';
import { OpenPage } from '../../../providers/navigation/open-page';
import { Arrivals } from '../../../providers/offline/arrivals';
import { Delivery } from '../../../providers/offline/delivery';
import { feedbackEntry, feedbackTexts } from '../../../providers/offline/feedback-entry';
import type { NewWorkOrder } from '../../../providers/offline/new-work-order';
import { Outbox } from '../../../providers/offline/outbox';
import { QueueRequests } from '../../../providers/offline/queue-requests';
import { WorkOrderCopies } from '../../../providers/offline/work-order-copies';
import type { RequestFailure } from '../../../providers/server/request-failure';
import { serverTime } from '../../../providers/server/server-time';
import { ServiceUrlProvider } from '../../../providers/server/service-url-provider';
import { SessionEnd } from '../../../providers/session/session-end';
import { StoppedWork } from '../../../providers/offline/stopped-work';
import { TaskProvider } from '../../../providers/offline/task-provider';
import { Plant, randomNumbers } from '../../../testing/plant';
import { WorkOrderExecution } from './execution';
import { WorkOrderFiles } from './wo-files';
import { WorkedTime } from './worked-time';

/**
 * A few with each test run; more of them find rarer faults:
 * `ROUNDS=500 STEPS=70 FIRST_ROUND=1 npx ng test --include src/pages/work-orders/wo-execute/rounds.spec.ts`
 */
const environment = (globalThis as { process?: { env: Record<string, string | undefined> } }).process?.env ?? {};
const ROUNDS = Number(environment['ROUNDS'] ?? 12);
const FIRST = Number(environment['FIRST_ROUND'] ?? 1);
const STEPS = Number(environment['STEPS'] ?? 45);

/** What can become of a request. */
const FATES = ['no arrival', 'lost reply', 'hangs', 'hangs, taken', '503', '500', 'refused'] as const;

type Network = 'good' | 'slow' | 'bad' | 'none';

/** What the user did to one thing, the last at the end. What was refused before his eyes counts no more. */
class Deeds {
  private readonly bySubject = new Map<string, unknown[]>();

  async do(subject: string, value: unknown, work: Promise<unknown>): Promise<void> {
    const values = this.bySubject.get(subject) ?? [];
    this.bySubject.set(subject, values);
    const deed = { value };
    values.push(deed);
    await work.catch((failure: RequestFailure) => {
      if (!failure.ended) values.splice(values.indexOf(deed), 1);
    });
  }

  last(subject: string): unknown {
    return (this.bySubject.get(subject)?.at(-1) as { value: unknown } | undefined)?.value;
  }

  get subjects(): string[] {
    return [...this.bySubject.keys()];
  }
}

/** One run of the app, until it is killed. */
interface Life {
  number: number;
  injector: EnvironmentInjector;
  taskCtrl: TaskProvider;
  screens: Map<number, { execution: WorkOrderExecution; workedTime: WorkedTime; files: WorkOrderFiles }>;
}

/** One user, one device, and a network that can't be trusted. */
class Round {
  readonly steps: string[] = [];
  readonly plant = new Plant();
  readonly deeds = new Deeds();
  readonly texts: string[] = [];
  readonly photos: string[] = [];
  private readonly random: () => number;
  private readonly refuses: boolean;
  private readonly refusals: string[] = [];
  private readonly disk = new Map<string, unknown>();
  private network: Network = 'good';
  private count = 0;
  life!: Life;

  constructor(seed: number) {
    this.random = randomNumbers(seed);
    // What was refused comes later than what followed it. Without that, all has to arrive in its order.
    this.refuses = seed % 3 > 0;
    vi.stubGlobal('fetch', (url: string, init: RequestInit) => this.fetch(url, init));
  }

  private chance(probability: number): boolean {
    return this.random() < probability;
  }

  private pick<T>(things: readonly T[]): T {
    return things[Math.floor(this.random() * things.length)];
  }

  start(): void {
    const number = (this.life?.number ?? 0) + 1;
    const isDead = () => this.life.number !== number;
    const access = async <T>(use: () => T): Promise<T> => {
      await pause(this.random() * 4);
      // A dead app does nothing more, and hears of nothing.
      return isDead() ? new Promise<T>(() => undefined) : use();
    };
    const storage: Partial<DeviceStorage> = {
      get: <T>(key: string) => access(() => structuredClone(this.disk.get(key) ?? null) as T | null),
      set: (key, value) => access(() => void this.disk.set(key, structuredClone(value))),
      update: <T>(key: string, change: (stored: T | undefined) => T) =>
        access(() => void this.disk.set(key, structuredClone(change(structuredClone(this.disk.get(key)) as T)))),
      remove: (key) => access(() => void this.disk.delete(key)),
      keys: () => access(() => [...this.disk.keys()]),
    };
    const injector = createEnvironmentInjector(
      [
        { provide: DeviceStorage, useValue: storage },
        { provide: DeviceFiles, useValue: { read: async () => new Blob(['picture']), remove: async () => undefined } },
        ...[
          EamServer,
          Outbox,
          Arrivals,
          Delivery,
          QueueRequests,
          WorkOrderCopies,
          DataServiceProvider,
          AttachmentProvider,
        ],
        StoppedWork,
        TaskProvider,
      ],
      TestBed.inject(EnvironmentInjector),
    );
    this.life = { number, injector, taskCtrl: undefined!, screens: new Map() };
    injector.get(EamServer).token = String(number);
    this.life.taskCtrl = injector.get(TaskProvider);
  }

  /** Answers late, never, with an error, or not at all; what has arrived may have been taken all the same. */
  private async fetch(url: string, { method = 'GET', headers, body, signal }: RequestInit): Promise<Response> {
    signal!.throwIfAborted();
    const life = Number((headers as Record<string, string>)['Authorization'].slice(7));
    const path = new URL(url).pathname;
    const content: unknown = typeof body === 'string' ? JSON.parse(body) : body;
    const lost = new TypeError('Failed to fetch');
    const { network } = this;
    if (network === 'none') throw lost;
    const isWrite = method !== 'GET';
    const trouble = network === 'good' ? 0 : network === 'slow' ? 0.1 : 0.5;
    const [way, wayBack] = [0, 0].map(() => this.random() * (network === 'good' ? 100 : 9_000));
    const fate = this.chance(trouble) ? this.pick(this.refuses ? FATES : FATES.slice(0, -2)) : 'answered';

    const aborted = new Promise<never>((_, reject) =>
      signal!.addEventListener('abort', () => reject(new DOMException('Aborted', 'AbortError'))),
    );
    const answer = async () => {
      await pause(way);
      // The connection has gone with the app, or with its patience.
      if (life !== this.life.number || signal!.aborted) return new Promise<Response>(() => undefined);
      if (fate === 'no arrival') throw lost;
      if (fate === 'hangs') return new Promise<Response>(() => undefined);
      if (fate === '503' || fate === '500') return new Response('<html>', { status: Number(fate) });
      if (fate === 'refused' && isWrite) return Response.json({ error: { code: 409, message: 'Not now' } });
      let reply: unknown;
      try {
        reply = this.plant.answer(method, path, content);
      } catch (refusal) {
        this.refusals.push(`${method} ${path} is refused: ${(refusal as Error).message}`);
        this.steps.push(`  ${this.refusals.at(-1)}`);
        return Response.json({ error: { code: 409, message: (refusal as Error).message } });
      }
      if (isWrite) this.steps.push(`  the server takes ${method} ${path} ${JSON.stringify(content).slice(0, 300)}`);
      if (fate === 'hangs, taken') return new Promise<Response>(() => undefined);
      await pause(wayBack);
      if (fate === 'lost reply') throw lost;
      return life === this.life.number ? Response.json(reply) : new Promise<Response>(() => undefined);
    };
    return Promise.race([answer(), aborted]);
  }

  private async open(wo_id: number) {
    const known = this.life.screens.get(wo_id);
    if (known) return known;
    const page = new OpenPage('WoExecutePage', { wo_id }, false);
    const injector = createEnvironmentInjector(
      [{ provide: OpenPage, useValue: page }, WorkOrderExecution, WorkedTime],
      this.life.injector,
    );
    const files = runInInjectionContext(injector, () => new WorkOrderFiles());
    const screen = { execution: injector.get(WorkOrderExecution), workedTime: injector.get(WorkedTime), files };
    void screen.execution.display_wo();
    await pause(200);
    this.life.screens.set(wo_id, screen);
    return screen;
  }

  async step(): Promise<void> {
    const { taskCtrl } = this.life;
    const dice = this.random();
    if (dice < 0.1) {
      this.network = this.pick(['good', 'good', 'slow', 'bad', 'none'] as const);
      this.steps.push(`network: ${this.network}`);
    } else if (dice < 0.16) {
      // The device needs a moment to write down the last tap.
      await pause(60);
      this.steps.push('the app is killed');
      this.start();
    } else if (dice < 0.18) {
      this.steps.push('the session ends, and another one begins');
      this.life.injector.get(EamServer).endSession();
      TestBed.inject(SessionEnd).run();
    } else if (dice < 0.26) {
      const sync = this.pick(['sync', 'sync_status', 'sync_task', 'sync_fa'] as const);
      this.steps.push(`tap: ${sync}`);
      void (sync === 'sync' ? taskCtrl.sync() : taskCtrl.syncQueue(sync));
    } else if (dice < 0.31) await this.create();
    else await this.work(this.pick([1, 2, 3]));
    await pause(this.chance(0.3) ? 0 : this.random() * (this.chance(0.2) ? 20_000 : 2_500));
  }

  private async create(): Promise<void> {
    const { taskCtrl } = this.life;
    const queued = this.pick([undefined, ...taskCtrl.sync_new_wo.entries]);
    const number = ++this.count;
    if (queued && (await taskCtrl.canOpen(queued))) {
      const subject = `new ${queued.timestamp}`;
      this.steps.push(`${subject}: feedback ${number}, started, downtime ${number}`);
      queued.wo_feedback += feedbackEntry('Jo', serverTime(), `text ${number}`);
      Object.assign(queued, { wo_status: 5, wo_start_time: serverTime(), wo_downtime: String(number) });
      this.texts.push(`text ${number}`);
      void this.deeds.do(`${subject} status`, 5, taskCtrl.sync_new_wo.store());
      void this.deeds.do(`${subject} wo_downtime`, String(number), Promise.resolve());
      return;
    }
    const timestamp = Date.now() + number;
    const file = `new ${number}.jpg`;
    this.steps.push(`new work order ${timestamp}`);
    this.photos.push(file);
    const wo = {
      timestamp,
      asset_code: 'P-1',
      wo_name: `Job ${number}`,
      wo_feedback: '',
      attachments: [{ name: file, ext: 'jpg' }],
    };
    const times = { wo_failure_time: '', wo_schedule_time: '', wo_target_time: '' };
    const creating = taskCtrl.createWorkOrder({ ...wo, ...times } as unknown as NewWorkOrder, false);
    void this.deeds.do(
      `new ${timestamp} wo_name`,
      `Job ${number}`,
      creating.catch((failure: RequestFailure) => {
        if (!failure.ended) this.photos.splice(this.photos.indexOf(file), 1);
        throw failure;
      }),
    );
  }

  private async work(wo_id: number): Promise<void> {
    const { taskCtrl } = this.life;
    const { execution, workedTime } = await this.open(wo_id);
    if (!execution.loaded) {
      void execution.display_wo();
      return;
    }
    const number = ++this.count;
    const say = (what: string) => this.steps.push(`${wo_id}: ${what}`);
    const { wo_status } = execution.wo;
    const task = execution.tasks[0].asset_task[Math.floor(this.random() * 3)];
    const isOver = wo_status >= 6;
    if (wo_status < 4 || (!isOver && this.chance(0.15))) {
      const status = wo_status === 5 ? (number % 7 ? 4 : 6) : 5;
      say(`status ${status}`);
      void this.deeds.do(`${wo_id} status`, status, taskCtrl.updateStatus(wo_id, status));
      this.check(wo_id);
      return;
    }
    const kind = this.pick([
      'result',
      'result',
      'asset',
      'reading',
      'choice',
      'feedback',
      'field',
      'code',
      'photo',
      'line',
      'reload',
    ]);
    say(`${kind} ${number}`);
    if (kind === 'result') {
      Object.assign(task, { wo_task_remark: `${number}` });
      const shown = { ...task, task_result_code: 1 + (number % 4) };
      void this.deeds.do(`${wo_id} task ${task.wo_task_id} wo_task_remark`, `${number}`, taskCtrl.updateTask(shown));
    } else if (kind === 'asset') {
      taskCtrl.task_data = execution.tasks;
      const open = execution.tasks[0].asset_task.filter(({ task_result_code }) => !Number(task_result_code));
      const giving = taskCtrl.setEqpNotAvailable({ ...task, task_result_code: 4, wo_task_remark: `${number}` });
      for (const { wo_task_id } of open)
        void this.deeds.do(`${wo_id} task ${wo_task_id} wo_task_remark`, `${number}`, giving);
    } else if (kind === 'reading') {
      void this.deeds.do(
        `${wo_id} task ${task.wo_task_id} reading`,
        number,
        taskCtrl.saveTaskReading('P', number, task),
      );
    } else if (kind === 'choice') {
      const choosing = taskCtrl.recordFreefield(wo_id, task.wo_task_id, `ff_${number}`);
      void this.deeds.do(`${wo_id} task ${task.wo_task_id} wo_task_result`, `ff_${number}`, choosing);
    } else if (kind === 'feedback') {
      this.texts.push(`text ${number}`);
      taskCtrl
        .saveFeedback(wo_id, `text ${number}`)
        .catch(
          (failure: RequestFailure) => failure.ended || this.texts.splice(this.texts.indexOf(`text ${number}`), 1),
        );
    } else if (kind === 'field') {
      const edit = { type: 'patch', wo_id, data: { field: 'wo_downtime', value: `${number}` } } as const;
      void this.deeds.do(`${wo_id} wo_downtime`, `${number}`, taskCtrl.saveEdit(edit));
    } else if (kind === 'code') {
      const edit = { type: 'fa', wo_id, data: { fm_id: number }, shows: { fm_id: number } } as const;
      void this.deeds.do(`${wo_id} fm_id`, number, taskCtrl.saveEdit(edit));
    } else if (kind === 'photo') {
      const file = `${wo_id} ${number}.jpg`;
      this.photos.push(file);
      void taskCtrl.uploadFile({ file, page: 'wo', target_id: wo_id, ext: 'jpg', name: file }, wo_id);
    } else if (kind === 'line') {
      const [line] = workedTime.lines;
      const data = { ...(line ?? { timestamp: Date.now() }), employee_id: 9, wo_worked_hour: `${number}:00` };
      void this.deeds.do(`${wo_id} hours`, `${number}:00`, taskCtrl.saveEdit({ type: 'employee', wo_id, data }));
    } else void execution.display_wo();
    this.check(wo_id);
  }

  /** The screen shows what was done last, whatever the server knows of it. */
  check(wo_id: number): void {
    const screen = this.life.screens.get(wo_id);
    if (!screen?.execution.loaded) return;
    const { wo, tasks, attachments } = screen.execution;
    const shown: Record<string, unknown> = { status: wo.wo_status, wo_downtime: wo.wo_downtime, fm_id: wo['fm_id'] };
    for (const task of tasks[0].asset_task) {
      for (const name of ['wo_task_remark', 'reading', 'wo_task_result']) {
        shown[`task ${task.wo_task_id} ${name}`] = task[name];
      }
    }
    const { lines } = screen.workedTime;
    shown['hours'] = lines.at(-1)?.wo_worked_hour;
    expect(lines.length, 'lines of the one who works').toBeLessThan(2);
    const names = [...attachments, ...screen.files.waiting].map(({ name }) => name);
    for (const things of [names, feedbackTexts(wo.wo_feedback).map(({ text }) => text)]) {
      expect(things, `each once on the screen of ${wo_id}`).toEqual([...new Set(things)]);
    }
    for (const subject of this.deeds.subjects.filter((name) => name.startsWith(`${wo_id} `))) {
      const last = this.deeds.last(subject);
      const name = subject.slice(`${wo_id} `.length);
      if (last !== undefined) expect(shown[name], `the screen's ${subject}`).toEqual(last);
    }
  }

  async end(): Promise<void> {
    this.steps.push('the end');
    this.network = 'good';
    await pause(60_000);
    // A colleague who shares the device may be the one who syncs.
    const { preferences } = TestBed.inject(AuthProvider);
    const { user } = preferences;
    if (this.chance(0.5)) {
      preferences.user = { ...user, id: 10, user_id: 2, name: 'Ida' };
      this.start();
    }
    const outbox = this.life.injector.get(Outbox);
    await outbox.ready;
    for (let tries = 0; outbox.entries.length && tries < 5; tries++) {
      await this.life.taskCtrl.sync();
      await pause(60_000);
    }
    expect(outbox.entries).toEqual([]);
    preferences.user = user;
    const orders = [...this.plant.orders.values()];
    for (const subject of this.deeds.subjects) {
      const last = this.deeds.last(subject);
      if (last === undefined) continue;
      const [, isNew, id, name] = /^(new )?(\d+) (.*)$/.exec(subject)!;
      const found = orders.filter((order) => (isNew ? order.timestamp : order.wo_id) === Number(id));
      expect(found, subject).toHaveLength(1);
      const [{ status, fields, tasks, lines }] = found;
      const [, task, member] = /^task (\d+) (.*)$/.exec(name) ?? [];
      const held = { status, hours: lines[0]?.wo_worked_hour, ...fields };
      expect(task ? tasks[Number(task)]?.[member] : held[name as 'status'], subject).toEqual(last);
      expect(lines.length).toBeLessThan(2);
    }
    if (!this.refuses) {
      expect(this.refusals).toEqual([]);
      for (const { feedback } of orders) {
        const numbers = feedback.map(({ text }) => Number(text.slice('text '.length)));
        expect(numbers).toEqual([...numbers].sort((a, b) => a - b));
      }
    }
    const sorted = (texts: string[]) => [...texts].sort();
    expect(sorted(orders.flatMap(({ feedback }) => feedback.map(({ text }) => text)))).toEqual(sorted(this.texts));
    expect(sorted(this.plant.readings)).toEqual([...new Set(sorted(this.plant.readings))]);
    expect(sorted(orders.flatMap(({ files }) => files.map(({ name }) => name)))).toEqual(sorted(this.photos));

    for (const network of ['good', 'none'] as const) {
      this.network = network;
      this.start();
      for (const wo_id of [1, 2, 3]) {
        const { execution } = await this.open(wo_id);
        await vi.waitUntil(() => execution.loaded || execution.failure);
        this.check(wo_id);
        const texts = this.plant.order(wo_id).feedback.map(({ text }) => text);
        if (execution.loaded) expect(feedbackTexts(execution.wo.wo_feedback).map(({ text }) => text)).toEqual(texts);
      }
    }
  }
}

const pause = (time: number) => new Promise<void>((resolve) => setTimeout(resolve, time));

describe('Whatever the network does, and wherever the app is killed', () => {
  beforeEach(async () => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'], now: new Date(2026, 2, 1, 8) });
    const dialogCtrl = TestBed.inject(DialogProvider);
    vi.spyOn(dialogCtrl, 'stdAlert').mockResolvedValue(true);
    // A result that was refused may come after one for the whole asset: the user insists on his own.
    vi.spyOn(dialogCtrl, 'stdConfirm').mockResolvedValue(true);
    vi.spyOn(dialogCtrl, 'presentToast').mockResolvedValue();
    vi.spyOn(dialogCtrl, 'handle_error').mockReturnValue();
    const auth = TestBed.inject(AuthProvider);
    auth.preferences.user = { ...auth.preferences.user, id: 9, user_id: 1, code: 'E9', name: 'Jo' };
    vi.spyOn(auth, 'computeIndicators').mockResolvedValue();
    const serviceURL = TestBed.inject(ServiceUrlProvider);
    await serviceURL.ready;
    serviceURL.purl = 'http://plant.test';
  });

  it.each(Array.from({ length: ROUNDS }, (_, at) => FIRST + at))(
    'the server ends up with what the user did last, once: round %i',
    async (seed) => {
      const round = new Round(seed);
      const finished = (async () => {
        round.start();
        for (let step = 0; step < STEPS; step++) await round.step();
        await round.end();
        return true;
      })();
      let isOver = false;
      void finished.catch(() => undefined).finally(() => (isOver = true));
      while (!isOver) await vi.advanceTimersByTimeAsync(250);
      await finished.catch((error: Error) => {
        error.message += `\n\nRound ${seed}:\n${round.steps.join('\n')}`;
        throw error;
      });
    },
  );
});
