import type { Type } from '@angular/core';
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { By } from '@angular/platform-browser';
import type { BasicData } from '../../../providers/records/basic-data';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { QrScannerProvider } from '../../../providers/qr-scanner-provider';
import { TaskProvider } from '../../../providers/offline/task-provider';
import { FakeServer } from '../../../testing/fake-server';
import { restart } from '../../../testing/restart';
import { renderPage, tap, textOf } from '../../../testing/render-page';
import { StoppageRows } from '../stoppage-rows';
import { proposedWorkOrder } from './proposed-work-order';
import { QueuedWork } from './queued-work';
import { WoCreatePage } from './wo-create.page';
import { WorkOrderCreation } from './wo-creation';
import { WorkOrderForm } from './work-order-form';

vi.mock('signature_pad', () => ({
  default: class {
    on() {}
    off() {}
    addEventListener() {}
    isEmpty() {
      return true;
    }
  },
}));

const codes = (first: number, ...names: string[]) =>
  names.map((name, at) => ({ id: first + at, code: name.slice(0, 2), name }));

describe('WoCreatePage', () => {
  let server: FakeServer;
  let confirms: string[];
  let close: ReturnType<typeof vi.spyOn>;

  function open(params: object = {}, config: Record<number, string> = {}) {
    TestBed.inject(BasicDataProvider).basic_data = {
      config: Object.entries({ 93: '0', ...config }).map(([id, value]) => ({ id, value })),
      types: { corr: codes(1, 'Breakdown', 'Repair'), prev: codes(3, 'Inspection'), imp: [] },
      priorities: { corr: codes(1, 'Now', 'Later'), prev: [], imp: [] },
      specialities: codes(5, 'Mechanics'),
      f_impacts: [{ id: 1, name: 'Standstill', can_request: 1 }],
    } as unknown as BasicData;
    return renderPage(WoCreatePage, params);
  }

  /** What the screen holds of a kind. */
  const part = <Part>({ debugElement }: ComponentFixture<unknown>, kind: Type<Part>): Part =>
    debugElement.query(By.directive(kind)).componentInstance as Part;

  beforeEach(() => {
    server = new FakeServer();
    confirms = [];
    const dialogCtrl = TestBed.inject(DialogProvider);
    vi.spyOn(dialogCtrl, 'stdConfirm').mockImplementation(async (_, question) => !!confirms.push(question));
    vi.spyOn(dialogCtrl, 'stdAlert').mockResolvedValue(true);
    close = vi.spyOn(TestBed.inject(Navigation), 'closePage').mockResolvedValue();
  });

  it('needs an asset and a name, and what the site asks for besides', async () => {
    const fixture = open({}, { 33: '1', 48: '3', 56: '1' });
    const form = part(fixture, WorkOrderForm);
    form.setAsset({ code: 'P-1', name: 'Pump' });
    form.wo().wo_name = 'Leak';
    expect(form.isValid).toBe(false);
    form.setResponsible({ id: 3, code: 'E3', name: 'Ada' });
    form.wo().wo_impact_function = '1';
    expect(form.isValid).toBe(true);
    expect(textOf(fixture)).toContain('E3 Ada');
  });

  it('sends a form again that was refused, under the time of the first attempt', async () => {
    const fixture = open({ asset_code: 'P-1', asset_name: 'Pump', wo_previous_wo_id: 9 });
    const page = part(fixture, WorkOrderCreation);
    tap(fixture, 'Repair', 'button');
    page.item.wo_name = 'Leak';
    page.item.wo_description = 'Below <Tmin';
    server.on('POST /tarvo', { error: { code: 400, message: 'There is no asset P-1.' } });
    await page.createWO();
    expect(close).not.toHaveBeenCalled();
    server.on('POST /tarvo', { data: { id: 100 } });
    await Promise.all([page.createWO(), page.createWO()]);
    expect(close).toHaveBeenCalled();
    const [refused, taken, ...others] = server.seen('POST /work_orders').map(({ body }) => body);
    expect(taken).toMatchObject({ wo_type_id: 2, wo_priority_id: 1, wo_speciality_id: 5, wo_previous_wo_id: 9 });
    expect(taken).toMatchObject({ wo_description: 'Below &lt;Tmin' });
    expect(taken).toEqual(refused);
    expect(others).toEqual([]);
  });

  it('takes the name of a scanned asset only while that one is chosen, and nothing from a cancelled scan', async () => {
    const scanner = vi.spyOn(TestBed.inject(QrScannerProvider), 'scan');
    const fixture = open();
    fixture.autoDetectChanges();
    const scan = async (text: string, cancelled = false) => {
      scanner.mockResolvedValueOnce({ text, cancelled });
      tap(fixture, '', 'asset-row ion-button');
      await new Promise((resolve) => setTimeout(resolve, 20));
    };
    let answer: (reply: object) => void = () => undefined;
    server.on('GET /tarvo/api/v1/assets/register/A__--__1', () => new Promise((resolve) => (answer = resolve)));
    server.on('GET /tarvo/api/v1/assets/register/B', { data: { item: { asset_name: 'Belt' } } });
    await scan('A/1*rest');
    expect(part(fixture, WorkOrderForm).wo().asset_code).toBe('A/1');
    await scan('B');
    answer({ data: { item: { asset_name: 'Old' } } });
    await scan('', true);
    expect(textOf(fixture)).toContain('B Belt');
  });

  it('asks before typed text is lost, but not for photos alone', async () => {
    const fixture = open();
    const page = fixture.componentInstance;
    const { item } = part(fixture, WorkOrderCreation);
    item.attachments.push({ name: 'a.jpg', ext: 'jpg' });
    expect(await page.canLeave('back')).toBe(true);
    expect(confirms).toEqual([]);
    item.wo_name = 'Leak';
    await page.canLeave('back');
    expect(confirms).toEqual(['WANT_TO_LEAVE_PAGE']);
  });

  it('counts the losses of a queued one in the unit of the site', async () => {
    const taskCtrl = TestBed.inject(TaskProvider);
    await taskCtrl.sync_new_wo.add([{ ...proposedWorkOrder({ asset_code: 'P-1' }, undefined, 0), wo_name: 'Leak' }]);
    const [entry] = taskCtrl.sync_new_wo.entries;
    const fixture = open(entry, { 8: 't', 9: 'Lost castings' });
    const rows = part(fixture, StoppageRows);
    const ask = vi.spyOn(TestBed.inject(Navigation), 'openModal');
    ask.mockResolvedValue({ field: 'wo_downtime', value: '02:30' });
    const { wo_failure_time, timestamp: wo_creation_time } = entry;
    await rows.dw('wo_downtime');
    expect(ask.mock.lastCall?.[1]).toMatchObject({ wo_type: 'CORR', wo_failure_time, wo_creation_time });
    const losses = fixture.debugElement.query(By.css('stoppage-rows freefield-row'));
    expect(losses.componentInstance.field()).toMatchObject({ description: 'Lost castings', type: 'number', unit: 't' });
    losses.componentInstance.entered.emit('3');
    expect(entry).toMatchObject({ wo_downtime: '02:30', wo_prod_losses: '3' });
  });

  it('keeps all work on a queued one on the device as it is done', async () => {
    const taskCtrl = TestBed.inject(TaskProvider);
    await taskCtrl.sync_new_wo.add([{ ...proposedWorkOrder({ asset_code: 'P-1' }, undefined, 0), wo_name: 'Leak' }]);
    const [entry] = taskCtrl.sync_new_wo.entries;
    const fixture = open(entry);
    for (const [button, members] of [
      ['START', { wo_status: 5, wo_start_time: expect.stringMatching(/^\d{4}-/) }],
      ['HOLD_WORK_ORDER', { wo_status: 4 }],
      ['START', { wo_status: 5, wo_last_start_time: expect.stringMatching(/^\d{4}-/) }],
    ] as const) {
      tap(fixture, button, 'ion-button');
      await vi.waitFor(() => expect(entry).toMatchObject(members));
    }
    const { wo_start_time } = entry;
    part(fixture, QueuedWork).newFeedback = 'a < b';
    expect(await fixture.componentInstance.canLeave('back')).toBe(true);
    fixture.detectChanges();

    const wo_feedback = expect.stringContaining('<p>a &lt; b</p>');
    await vi.waitFor(async () =>
      expect((await restart()).sync_new_wo.entries).toMatchObject([
        { wo_name: 'Leak', wo_status: 5, wo_start_time, wo_feedback },
      ]),
    );
  });
});
