import { TestBed } from '@angular/core/testing';
import type { BasicData } from '../../../providers/records/basic-data';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { FakeServer, SeenRequest } from '../../../testing/fake-server';
import { renderPage } from '../../../testing/render-page';
import { isSwitchedOn } from '../../../providers/records/site-config';
import { WoEditPage } from './wo-edit.page';

const family = (first: number) => [
  { id: first, code: 'A', name: 'Plan A' },
  { id: first + 1, code: 'B', name: 'Plan B' },
];
const families = { corr: family(1), prev: family(11), imp: family(21) };

const order = {
  wo_id: 7,
  wo_name: 'Pump',
  wo_description: '<P>Old',
  wo_status: 5,
  wo_failure_time: '2026-01-10 08:00:00',
  wo_schedule_time: '2026-07-10 08:00:00',
  // The clock of this zone is put forward at that hour.
  wo_target_time: '2026-03-29 02:30:00',
  wo_start_time: '0000-00-00 00:00:00',
  wo_finish_time: null,
  wo_type_id: 2,
  type_code: 'B',
  type_name: 'Plan B',
  wo_priority_id: 99,
  priority_code: 'A',
  priority_name: 'Plan A',
  wo_confirmation: 0,
  wo_speciality_id: 5,
  speciality_code: 'MEC',
  speciality_name: 'Mechanics',
  wo_external_cost: 0,
  wo_responsible: null,
  wo_responsible_id: null,
  wo_cost_center: '',
  wo_cost_center_id: null,
  wo_ff_1: 'Early',
};

describe('WoEditPage', () => {
  const alerts: string[] = [];
  let server: FakeServer;

  async function open(config: Record<number, string> = {}, wo: object = order) {
    TestBed.inject(BasicDataProvider).basic_data = {
      config: Object.entries(config).map(([id, value]) => ({ id, value })),
      types: families,
      priorities: families,
      specialities: [{ id: 5, code: 'MEC', name: 'Mechanics' }],
    } as BasicData;
    const tasks = [{ asset: 'P', asset_task: [{ task_result_code: '0' }] }];
    const stored = { wo, tasks };
    server.on('GET /tarvo/mobile/api/v1/maintenance/work_orders/7', () => stored);
    server.on('PUT /tarvo', ({ body }: SeenRequest) => {
      stored.wo = body as object;
      return { data: {} };
    });
    const fixture = renderPage(WoEditPage, { wo_id: 7 });
    await vi.waitFor(() => expect(fixture.componentInstance.record.value).toBeDefined());
    fixture.detectChanges();
    await fixture.whenStable();
    return fixture.componentInstance;
  }

  beforeEach(() => {
    vi.stubEnv('TZ', 'Europe/Berlin');
    server = new FakeServer();
    alerts.length = 0;
    const dialogCtrl = TestBed.inject(DialogProvider);
    vi.spyOn(dialogCtrl, 'stdAlert').mockImplementation(async (_, message) => !!alerts.push(message) as true);
    vi.spyOn(dialogCtrl, 'presentToast').mockResolvedValue();
  });

  afterAll(() => void vi.unstubAllEnvs());

  it('sends back everything but the edited field as it came, whatever the season', async () => {
    const page = await open();
    expect(page.record.canLeave('back')).toBe(true);
    Object.assign(page.record.value!.value, { wo_name: 'Pump 2', wo_finish_time: '' });
    await page.updateWO();
    expect(server.seen('PUT /work_orders/7')[0].body).toEqual({
      ...order,
      wo_name: 'Pump 2',
      wo_failure_time: '2026-01-10T08:00:00.000',
      wo_schedule_time: '2026-07-10T08:00:00.000',
      wo_target_time: '2026-03-29T02:30:00.000',
      // The lists don't hold the priority that came, but one of its code.
      wo_priority_id: 21,
    });
    expect(page.record.canLeave('back')).toBe(true);
  });

  it('undoes nothing that others have done since the form was opened', async () => {
    const page = await open();
    const finished = { wo_status: 6, wo_finish_time: '2026-07-10 10:00:00', wo_feedback: 'Seal changed' };
    server.on('GET /tarvo/mobile/api/v1/maintenance/work_orders/7', { wo: { ...order, ...finished }, tasks: [] });
    page.record.value!.value.wo_name = 'Pump 2';
    await page.updateWO();
    expect(server.seen('PUT /work_orders/7')[0].body).toMatchObject({
      ...finished,
      wo_name: 'Pump 2',
      wo_finish_time: '2026-07-10T10:00:00.000',
    });
  });

  it('puts the status back to the last saved one when work is missing for the new one', async () => {
    const page = await open({ 22: '1' });
    const wo = page.record.value!.value;
    wo.wo_status = 4;
    await page.updateWO();
    wo.wo_status = 6;
    await page.updateWO();
    expect(alerts).toEqual(['TASKS_NOT_FILLED']);
    expect(wo.wo_status).toBe(4);
    expect(server.seen('PUT /work_orders')).toHaveLength(1);
  });

  it.each([
    [6, null, 'WO_P.DIALOG.NO_FINISH_TIME'],
    [7, null, 'WO_P.DIALOG.NO_FINISH_TIME'],
    [7, '2026-07-10 09:00:00', 'WO_P.DIALOG.NO_CONFIRMATION_YET'],
    [6, '2026-07-10 09:00:00', undefined],
  ])('checks status %i with the finish time %s', async (wo_status, wo_finish_time, message) => {
    const page = await open({}, { ...order, wo_finish_time });
    page.record.value!.value.wo_status = wo_status;
    await page.updateWO();
    expect(alerts).toEqual(message ? [message] : []);
    expect(server.seen('PUT /work_orders')).toHaveLength(message ? 0 : 1);
  });

  it('asks for the finish time and the responsible where the site wants them', async () => {
    const page = await open({ 56: '1', 58: '1' });
    expect(page.isValid).toBe(false);
    page.setNamed('responsible', { id: 3, code: 'E3', name: 'Ada' });
    expect(page.isValid).toBe(true);
    page.record.value!.value.wo_status = 6;
    expect(page.isValid).toBe(false);
  });
});

it.each([
  ['', 1, [false, true]],
  ['1', 0, [true, true]],
  ['0', 1, [false, false]],
  ['0,1,0', 1, [true, true]],
  ['0,1,0', 2, [false, true]],
  ['0,0,0', null, [false, true]],
])('reads the flag "%s" for role %s', (value, role, expected) => {
  expect([isSwitchedOn(value, role, false), isSwitchedOn(value, role, true)]).toEqual(expected);
});
