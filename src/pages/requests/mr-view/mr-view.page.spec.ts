import { ComponentFixture, TestBed } from '@angular/core/testing';
import { By } from '@angular/platform-browser';
import { AuthProvider } from '../../../providers/session/auth-provider';
import type { BasicData } from '../../../providers/records/basic-data';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { LanguageProvider } from '../../../providers/language-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { TaskProvider } from '../../../providers/offline/task-provider';
import { FakeServer, SeenRequest } from '../../../testing/fake-server';
import { renderPage, textOf } from '../../../testing/render-page';
import { REQUESTS } from '../request';
import { RequestFeedback } from './mr-feedback';
import { MrViewPage } from './mr-view.page';

const M = '/tarvo/mobile/api/v1/maintenance';
const NO_TIME = '0000-00-00 00:00:00';

const created = {
  ...{ mr_id: 7, mr_name: 'Squeals', mr_status: 0, mr_failure_time: '2026-07-01 08:30:00', mr_speciality_id: '0' },
  ...{ asset_code: 'P', asset_name: 'Pump', employee_code: 'E9', mr_requester_id: 9, wo_id: null, wo_status: null },
  ...{ mr_latitude: 0, mr_longitude: 0, asset_latitude: 0, asset_longitude: 0, mr_description: '' },
};
const accepted = { ...created, mr_status: 6, wo_id: 40, wo_status: 3 };

function feedbackOf(fixture: ComponentFixture<MrViewPage>): RequestFeedback {
  fixture.detectChanges();
  return fixture.debugElement.query(By.directive(RequestFeedback)).componentInstance as RequestFeedback;
}

describe('MrViewPage', () => {
  let server: FakeServer;
  /** What the server has. */
  let stored: object;
  let said: string[];
  let close: ReturnType<typeof vi.spyOn>;

  /** As a validator, or as the requester. */
  async function open(mr: object, { workflow = 1, config = {} as Record<number, string>, v = 2 } = {}) {
    const auth = TestBed.inject(AuthProvider);
    vi.spyOn(auth, 'getWorkflow').mockReturnValue(workflow);
    auth.preferences.user = { ...auth.preferences.user, id: 9, code: 'E9', name: 'Jo' };
    TestBed.inject(BasicDataProvider).basic_data = {
      config: Object.entries(config).map(([id, value]) => ({ id, value })),
      specialities: [{ id: 5, code: 'ME', name: 'Mechanics' }],
      user: { name: 'Jo' },
    } as unknown as BasicData;
    stored = mr;
    server.on(`GET ${REQUESTS}/7`, () => ({ data: { v, mr: stored, attachments: [] } }));
    const fixture = renderPage(MrViewPage, { id: 7, name: 'Row' });
    await vi.waitFor(() => expect(fixture.componentInstance.record.value).toBeDefined(), 4_000);
    await new Promise((resolve) => setTimeout(resolve));
    const page = fixture.componentInstance;
    const { validation } = page as unknown as { validation: import('./request-validation').RequestValidation };
    return { fixture, page, validation };
  }

  beforeEach(() => {
    vi.stubEnv('TZ', 'Europe/Berlin');
    server = new FakeServer().on(`PUT ${M}`, { data: {} }).on(`POST ${M}`, { data: { id: 1 } });
    server.on(`PUT ${REQUESTS}/7/status/`, ({ body }: SeenRequest) => {
      const { mr_status } = body as { mr_status: number };
      stored = { ...stored, mr_status, ...(mr_status === 6 && { wo_id: 40 }) };
      return { data: {} };
    });
    said = [];
    const dialogCtrl = TestBed.inject(DialogProvider);
    vi.spyOn(dialogCtrl, 'stdConfirm').mockImplementation(async (_, text) => !!said.push(text));
    vi.spyOn(dialogCtrl, 'stdAlert').mockImplementation(async (_, text) => !!said.push(text) as true);
    vi.spyOn(dialogCtrl, 'presentToast').mockResolvedValue();
    close = vi.spyOn(TestBed.inject(Navigation), 'closePage').mockResolvedValue();
  });

  afterAll(() => void vi.unstubAllEnvs());

  it('leads a validator from the request to the allocated work order', async () => {
    TestBed.inject(LanguageProvider).current = 'cn';
    const { page, validation } = await open(created, { config: { 91: '1' } });
    expect(validation.next).toBe('decide');
    await page.accept();
    expect(page.handBack()).toMatchObject({ id: 7, status: 6, name: 'Squeals', time: created.mr_failure_time });
    await page.canLeave('back');
    expect(said.at(-1)).toBe('MR_P.DIALOG.LEAVE_WO_NOT_SCHEDULED');

    const times = { wo_schedule_time: '2026-12-01T08:00:00.000', wo_target_time: '2026-12-01T07:30:00.000' };
    Object.assign(validation.plan.value, times);
    expect(validation.isValid).toBe(false);
    await validation.scheduleWO();
    expect(server.seen('PUT /schedule')).toEqual([]);
    server.on(`PUT ${M}/work_orders/40/schedule`, ({ body }: SeenRequest) => {
      // The request keeps its own speciality.
      stored = { ...stored, ...(body as object), mr_speciality_id: '0' };
      return { data: {} };
    });
    validation.plan.value.wo_target_time = '2026-12-02T10:05:00.000';
    await validation.scheduleWO();
    expect(server.seen('PUT /40/schedule')[0].body).toEqual({
      ...{ wo_responsible_id: 9, mr_speciality_id: 5 },
      ...{ wo_schedule_time: times.wo_schedule_time, wo_target_time: '2026-12-02T10:05:00.000' },
    });
    expect(validation.next).toBe('allocate');
    validation.plan.value.responsible = { id: 3, code: 'E3', name: 'Ada' };
    expect(validation.next).toBe('schedule');
    await validation.scheduleWO();
    expect(server.seen('PUT /40/schedule')[1].body).toMatchObject({ wo_responsible_id: 3 });
    await page.canLeave('back');
    expect(said.at(-1)).toBe('MR_P.DIALOG.LEAVE_WO_NOT_ALLOCATED');

    await validation.allocateWO();
    expect(server.seen('POST /40/employees')[0].body).toEqual({
      ...{ employee_id: 9, wo_allocated_hour: '26:05', wo_employee_speciality_id: 5 },
      wo_allocated_time: times.wo_schedule_time,
    });
    expect(close).toHaveBeenCalled();
    expect(validation.unfinished).toBe('');
  });

  it('allocates a second technician only once when the answer is lost', async () => {
    const planned = { wo_schedule_time: '2026-12-01 08:00:00', wo_target_time: '2026-12-01 10:00:00' };
    const { validation } = await open({ ...accepted, ...planned, wo_responsible_id: 9, wo_technician_id: 3 });
    await validation.scheduleWO();
    const employees = [{ wo_employee_id: 1, employee_id: 3, wo_allocated_time: planned.wo_schedule_time }];
    let isReachable = true;
    server.on(`GET ${M}/work_orders/40`, () => {
      if (!isReachable) throw new TypeError('Failed to fetch');
      return { employees };
    });
    server.on(`POST ${M}/work_orders/40/employees`, ({ body }: SeenRequest) => {
      const { employee_id } = body as { employee_id: number };
      employees.push({ wo_employee_id: 2, employee_id, wo_allocated_time: planned.wo_schedule_time });
      isReachable = false;
      throw new TypeError('Failed to fetch');
    });
    validation.technician = { id: 5, code: 'E5', name: 'Somchai' };
    await validation.allocateWO();
    expect(close).not.toHaveBeenCalled();
    isReachable = true;
    await validation.allocateWO();
    expect(close).toHaveBeenCalled();
    expect(employees.map(({ employee_id }) => employee_id)).toEqual([3, 5]);
  });

  it('keeps the digits of a planned time, and takes zeros for none', async () => {
    const planned = { wo_responsible_id: 3, wo_schedule_time: '2026-07-10 08:00:00', wo_target_time: NO_TIME };
    const { validation } = await open({ ...accepted, ...planned }, { config: { 92: '0' } });
    expect(validation.plan.value).toMatchObject({ wo_schedule_time: '2026-07-10T08:00:00.000', wo_target_time: '' });
    validation.schedule('2026-07-10T08:00:00.000');
    expect(validation.plan.value.wo_target_time).toBe('');
    expect(validation.isValid).toBe(false);
    validation.plan.value.wo_target_time = '2026-07-10T10:00:00.000';
    await validation.scheduleWO();
    expect(close).toHaveBeenCalled();
  });

  it('moves the target along with a later start', async () => {
    const planned = { wo_schedule_time: '2026-07-10 08:00:00', wo_target_time: '2026-07-10 11:00:00' };
    const { validation } = await open({ ...accepted, ...planned });
    validation.schedule('2026-07-10T09:00:00.000');
    expect(validation.plan.value.wo_target_time).toBe('2026-07-10T11:00:00.000');
    validation.schedule('2026-07-12T06:00:00.000');
    expect(validation.plan.value.wo_target_time).toBe('2026-07-12T08:00:00.000');
  });

  it('leaves a refused decision open', async () => {
    const { page, validation } = await open(created);
    server.on(`PUT ${REQUESTS}/7/status/`, { error: { code: 409, message: 'Decided already' } });
    await page.accept();
    expect([validation.next, validation.unfinished, said.at(-1)]).toEqual(['decide', '', 'Decided already']);
  });

  it('declines only with a reason', async () => {
    const { page, validation } = await open(created, { workflow: 0 });
    const prompt = vi.spyOn(TestBed.inject(DialogProvider), 'stdPrompt').mockResolvedValueOnce({ inputted_text: '' });
    prompt.mockResolvedValueOnce(false);
    await validation.declineMR();
    expect(server.seen('PUT /status')).toEqual([]);
    prompt.mockResolvedValueOnce({ inputted_text: ' ' });
    await validation.declineMR();
    expect(server.seen('PUT /status').map(({ body }) => body)).toEqual([{ mr_status: 9, cancel_description: ' ' }]);
    expect(page.handBack()).toMatchObject({ status: 9 });
    expect(close).toHaveBeenCalled();
  });

  it('tells the list of a decision also when the request cannot be read again', async () => {
    const { page, validation } = await open(created);
    vi.spyOn(TestBed.inject(DialogProvider), 'stdPrompt').mockResolvedValue({ inputted_text: 'Known' });
    server.on(`PUT ${REQUESTS}/7/status/`, () => {
      server.on(`GET ${REQUESTS}/7`, () => Promise.reject(new TypeError('Failed to fetch')));
      return { data: {} };
    });
    await validation.declineMR();
    expect(page.handBack()).toEqual({ kind: 'mr', id: 7, status: 9 });
  });

  it('proposes a plan also when nobody knew for a while whether the request was accepted', async () => {
    const { page, validation } = await open(created);
    const lose = () => {
      throw new TypeError('Failed to fetch');
    };
    server.on(`PUT ${REQUESTS}/7/status/`, () => {
      server.on(`GET ${REQUESTS}/7`, lose);
      stored = accepted;
      return lose();
    });
    await page.accept();
    expect(page.record.value).toBeUndefined();
    server.on(`GET ${REQUESTS}/7`, () => ({ data: { v: 2, mr: stored, attachments: [] } }));
    await page.record.load();
    expect([validation.next, validation.isValid]).toEqual(['schedule', true]);
    expect(validation.unfinished).toBe('MR_P.DIALOG.LEAVE_WO_NOT_SCHEDULED');
  });

  it.each<[string, object, number, Record<number, string>, string[], string[]]>([
    ['the author of an open request', created, 0, {}, ['CANCEL_REQUEST'], ['ACCEPT_MR', 'FEEDBACK']],
    ['a validator who is its author', created, 1, {}, ['ACCEPT_MR'], ['CANCEL_REQUEST']],
    ['a validator of planned work', accepted, 1, {}, ['SCHEDULE_WORK_ORDER'], ['FINISH_TIME', 'CONFIRM_WORK_ORDER']],
    ['the author of finished work', { ...accepted, wo_status: 6 }, 0, {}, ['CONFIRM_WORK_ORDER'], []],
    ['one who may not confirm', { ...accepted, wo_status: 6, can_confirm: 0 }, 0, {}, [], ['CONFIRM_WORK_ORDER']],
    ['a site that confirms elsewhere', { ...accepted, wo_status: 6 }, 0, { 49: '1' }, [], ['CONFIRM_WORK_ORDER']],
    [
      'confirmed work',
      { ...accepted, wo_status: 7, wo_confirmation: 2 },
      1,
      {},
      ['NOT_COMPLETELY_FIXED'],
      ['SCHEDULE_W'],
    ],
  ])('offers what fits: %s', async (_, mr, workflow, config, shown, hidden) => {
    const text = textOf((await open(mr, { workflow, config })).fixture);
    for (const part of shown) expect(text).toContain(part);
    for (const part of hidden) expect(text).not.toContain(part);
  });

  it('keeps what is planned when the request is read again', async () => {
    const { page, validation } = await open({ ...accepted, wo_responsible_id: 3, wo_responsible_code: 'E3' });
    validation.plan.value.wo_target_time = '2026-12-02T10:00:00.000';
    stored = { ...stored, wo_responsible_id: 4, wo_responsible_code: 'E4' };
    await page.record.load();
    expect(validation.plan.value).toMatchObject({
      responsible: { id: 4, code: 'E4' },
      wo_target_time: '2026-12-02T10:00:00.000',
    });
  });

  it('writes feedback once when its answer is lost, and keeps the text while nobody knows', async () => {
    const { fixture, page, validation } = await open(accepted, { workflow: 0 });
    const path = 'PUT /tarvo/mobile/api/v1/maintenance/work_orders_feedback';
    const lose = () => {
      throw new TypeError('Failed to fetch');
    };
    validation.newFeedback = 'a<b & c';
    server.on(path, () => {
      server.on(`GET ${REQUESTS}/7`, lose);
      return lose();
    });
    await feedbackOf(fixture).saveFeedback();
    expect(page.record.value).toBeUndefined();
    server.on(`GET ${REQUESTS}/7`, () => ({ data: { v: 2, mr: stored, attachments: [] } }));
    await page.record.load();
    expect(validation.newFeedback).toBe('a<b & c');

    server.on(path, () => {
      stored = { ...accepted, wo_feedback: '<strong>Jo - 2026-07-10 08:00</strong><hr><p>a&lt;b &amp; c</p>' };
      server.on(`GET ${REQUESTS}/7`, lose);
      return lose();
    });
    await feedbackOf(fixture).saveFeedback();
    server.on(`GET ${REQUESTS}/7`, () => ({ data: { v: 2, mr: stored, attachments: [] } }));
    await page.record.load();
    expect(validation.newFeedback).toBe('a<b & c');
    await feedbackOf(fixture).saveFeedback();
    expect(validation.newFeedback).toBe('');
    expect(textOf(fixture)).toContain('08:00a<b & c');
    expect(server.seen('PUT feedback')).toHaveLength(2);
  });

  it('opens the confirmation again with the downtime that was entered there', async () => {
    const { page } = await open({ ...accepted, wo_status: 6, wo_downtime: '03:20' }, { workflow: 0 });
    const openModal = vi.spyOn(TestBed.inject(Navigation), 'openModal').mockResolvedValue(undefined);
    await page.confirmWO();
    stored = { ...stored, wo_downtime: '07:20' };
    await page.confirmWO();
    expect(openModal.mock.calls.map(([, params]) => params)).toMatchObject([
      { wo_downtime: '03:20' },
      { wo_downtime: '07:20' },
    ]);
  });

  it.each([
    ['still waits', false],
    ['arrives while the request is read', true],
  ])('opens the confirmation with the downtime of its own work order that %s', async (_, arrives) => {
    const costs = { wo_downtime: '03:20', wo_prod_losses: '02:45' };
    const { page } = await open({ ...accepted, wo_status: 6, ...costs }, { workflow: 0 });
    const openModal = vi.spyOn(TestBed.inject(Navigation), 'openModal').mockResolvedValue(true);
    const { sync_fa } = TestBed.inject(TaskProvider);
    await sync_fa.add([
      { type: 'patch', wo_id: 40, data: { field: 'wo_downtime', value: '07:20' } },
      { type: 'patch', wo_id: 41, data: { field: 'wo_prod_losses', value: '09:00' } },
    ]);
    server.on(`GET ${REQUESTS}/7`, async () => {
      if (arrives) await sync_fa.clear();
      return { data: { mr: stored, attachments: [] } };
    });
    await page.record.announce(Promise.resolve());
    await page.confirmWO();
    expect(openModal.mock.calls).toMatchObject([['ModalWoConfirmPage', { ...costs, wo_downtime: '07:20' }]]);
  });
});
