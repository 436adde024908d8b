import { TestBed } from '@angular/core/testing';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { EamServer } from '../../../providers/server/eam-server';
import { TaskProvider } from '../../../providers/offline/task-provider';
import { A, Case, employee, M, offline, openExecution, updated } from '../../../testing/execution';
import type { WorkOrder } from '../work-order';
import { Closing } from './closing';
import { Signatures } from './signatures';
import { StatusChange } from './status-change';

const refused = { error: { code: 400, message: 'REFUSED' } };
const PHOTO = 'PHOTO_OF_SITE_MISSING';

const worked = employee({ wo_worked_time: updated, wo_worked_hour: '1:00' });
const running = employee({ wo_worked_time: updated });
const permit = (permit_status: number) => [{ permit_id: 1, wp_name: '', permit_status }];
const tasks = (task_result_code: number) => [{ asset: '', asset_task: [{ task_result_code }] }] as never;
const signed = { isEmpty: false, expand: async () => undefined, toPicture: () => 'data:BB' };
const signature = { uploader: 'E9 Jo', time: updated, base64: 'data:AA' };

describe('The steps of a work order', () => {
  type Screen = Awaited<ReturnType<typeof openExecution>>;
  let fake: Screen['fake'];
  let said: Screen['said'];
  let execution: Screen['execution'];
  let close: Screen['close'];
  let scanText: Screen['scanText'];
  let records: Screen['records'];
  const open = async (on?: Case) =>
    void ({ fake, said, execution, close, scanText, records } = await openExecution(on));
  const closed = () => close.mock.calls.length > 0;
  const writes = () => fake.requests.filter(({ method }) => method !== 'GET');

  const started = { wo_status: 5 };
  const preventive = { ...started, type_type: 'PREV' } as const;

  it.each<[what: string, status: number, on: Case, says: string]>([
    ['a start', 5, {}, 'SURE_START_WO?'],
    ['a hold', 4, {}, 'SURE_ON_HOLD_WO?'],
    ['waiting for a part', 1, {}, 'ARE_YOU_SURE?'],
    ['a finish', 6, { wo: started }, 'SURE_FINISH_WO?'],
    [
      'a start before its procedure',
      5,
      { wo: { asset_sop_id: 1 }, sop_wos: [{ rate: 50 }] as never },
      'SOP_NOT_FINISHED',
    ],
    [
      'a start after its procedure',
      5,
      { wo: { asset_sop_id: 1 }, sop_wos: [{ rate: '100' }] as never },
      'SURE_START_WO?',
    ],
    ['a field for the start', 5, { required: '1,start' }, 'WO_P.DIALOG.CANNOT_START_FREEFIELDS\nLock'],
    ['a field for the start, at a hold', 4, { required: 'BD,start' }, 'WO_P.DIALOG.CANNOT_START_FREEFIELDS\nLock'],
    ['a field of another type', 5, { required: 'REP,start' }, 'SURE_START_WO?'],
    ['a field that is filled', 5, { required: '1,start', wo: { wo_ff_1: '0' } }, 'SURE_START_WO?'],
    ['a finish without photo', 6, { wo: started, config: { 97: 'REP,BD' }, required: '1,start' }, PHOTO],
    ['a finish before the start', 6, { wo: { wo_status: 4 } }, 'WO_NOT_STARTED'],
    [
      'a finish without anybody',
      6,
      { wo: { wo_status: 4 }, config: { 35: '1' }, employees: [running] },
      'NO_EMPLOYEE_FILLED',
    ],
    [
      'a finish while somebody works',
      6,
      { wo: started, config: { 35: '1' }, employees: [worked, running] },
      'WO_P.DIALOG.PEOPLE_WORK_HOUR_NOT_FILLED?',
    ],
    ['an unexplained failure', 6, { wo: started, config: { 21: '1' } }, 'FAILURE_ANALYSIS_NOT_FILLED'],
    ['an open task of a repair', 6, { wo: started, config: { 22: '1' }, tasks: tasks(0) }, 'SURE_FINISH_WO?'],
    ['an open task', 6, { wo: preventive, config: { 22: '1' }, tasks: tasks(0) }, 'TASKS_NOT_FILLED'],
    ['tasks that are done', 6, { wo: preventive, config: { 22: '1' }, tasks: tasks(1) }, 'SURE_FINISH_WO?'],
  ])('%s: %i', async (_, status, on, says) => {
    await open({ ...on, answer: false });
    await TestBed.inject(StatusChange).updateWOstatus(status);
    expect(said).toEqual([says]);
    expect(writes()).toEqual([]);
  });

  it.each<[what: string, status: number, on: Case, isStopped: boolean]>([
    ['a returned permit stops the start', 5, { permits: permit(2) }, true],
    ['a returned permit stops the finish', 6, { wo: started, permits: permit(2) }, true],
    ['a permit stops no hold', 4, { permits: permit(2) }, false],
    ['a closed permit stops nothing', 5, { permits: permit(9) }, false],
    ['a demanded permit is missing', 5, { wo: { asset_authorisation_required: 3 }, permits: permit(9) }, true],
    ['a demanded permit is there', 5, { wo: { asset_authorisation_required: 3 }, permits: permit(6) }, false],
    ['a demanded signature is missing', 5, { wo: { asset_authorisation_required: 2 } }, true],
    ['it is there', 5, { wo: { asset_authorisation_required: 2 }, authorization: signature }, false],
  ])('%s', async (_, status, on, isStopped) => {
    await open(on);
    await TestBed.inject(StatusChange).changeWOstatus(status);
    expect(said.includes('NOT_AUTHORIZED_YET')).toBe(isStopped);
    expect(fake.seen('PUT /work_orders_status/7').map(({ body }) => body)).toEqual(isStopped ? [] : [{ status }]);
  });

  it('starts after the last signature on a permit, though the work order is still being read', async () => {
    await open({ permits: permit(2) });
    records.permits = permit(6);
    void execution.display_wo();
    await TestBed.inject(StatusChange).changeWOstatus(5);
    expect(said).not.toContain('NOT_AUTHORIZED_YET');
    expect(execution.isOnGoing).toBe(true);
  });

  it('starts at the asset by its label alone', async () => {
    await open({ config: { 45: '4' } });
    const status = TestBed.inject(StatusChange);
    for (const text of [undefined, 'P-2']) {
      scanText.mockResolvedValueOnce(text);
      await status.updateWOstatus(5);
    }
    expect([said, writes()]).toEqual([['QR_CODE_DO_NOT_MATCH'], []]);
    scanText.mockResolvedValueOnce('https://plant.test/?eq_code=P-1');
    await status.updateWOstatus(5);
    expect(execution.wo.wo_status).toBe(5);
    expect(said).not.toContain('SURE_START_WO?');
  });

  it('runs the time of who starts, on the line that waits for him or on a new one', async () => {
    const planned = employee({ wo_employee_id: 5 });
    await open({ employees: [employee({ employee_id: 8 }), planned] });
    const status = TestBed.inject(StatusChange);
    await status.updateWOstatus(5);
    expect(execution.wo).toMatchObject({ wo_status: 5, wo_start_time: updated });
    await vi.waitFor(() => expect(fake.seen('PUT /employees/5')).toHaveLength(1));
    expect(execution.employees[1].wo_worked_time).toMatch(/^20/);

    await status.updateWOstatus(4);
    await status.updateWOstatus(5);
    await vi.waitFor(() => expect(execution.employees).toHaveLength(3));
    expect(execution.wo).toMatchObject({ wo_start_time: updated, wo_last_start_time: updated });
    expect(execution.employees[2]).toMatchObject({ wo_employee_id: 44, employee_id: 9, employee_name: 'Jo' });
    expect(fake.seen('POST /employees')[0].body).toMatchObject({ wo_worked_time: expect.stringMatching(/^20/) });
  });

  it('closes with the finish, unless a procedure follows', async () => {
    await open({ wo: started });
    fake.on(`PUT ${M}/work_orders_status/7`, refused);
    const status = TestBed.inject(StatusChange);
    await status.updateWOstatus(6);
    expect([execution.wo.wo_status, closed()]).toEqual([5, false]);

    fake.on(`PUT ${M}/work_orders_status/7`, { data: { updated, sops: ['SOP-1'] } });
    const released = { wo_id: 70, wo_name: 'Warm up', rate: 0, wo_status: 0 };
    fake.on('POST /tarvo/mobile/api/v1/engineering/mp/S%2F1/release/', () => {
      records.sop_wos = [released];
      return { data: { wo_id: 70 } };
    });
    vi.spyOn(TestBed.inject(Navigation), 'openModal').mockResolvedValue({
      mp_code: 'S/1',
      mp_name: 'Warm up',
    } as never);
    await status.updateWOstatus(6);
    expect([execution.wo.wo_status, closed()]).toEqual([6, false]);
    expect(execution.sop_wos).toEqual([released]);

    fake.on(`PUT ${M}/work_orders_status/7`, { data: { updated, sops: [] } });
    await status.changeWOstatus(6);
    expect(closed()).toBe(true);
  });

  it('keeps a change of status without network, and shows it again', async () => {
    await open();
    fake.on('PUT ', offline);
    await TestBed.inject(StatusChange).updateWOstatus(5);
    expect(said).toEqual(['SURE_START_WO?', '(NO_NETWORK)']);
    expect(execution.wo.wo_status).toBe(5);
    const taskCtrl = TestBed.inject(TaskProvider);
    expect(taskCtrl.sync_status.entries).toMatchObject([{ w: 7, s: 5, t: expect.stringMatching(/ \d\d:\d\d$/) }]);

    await execution.keepCopy();
    fake.on(`GET ${M}/work_orders/7`, offline);
    await execution.display_wo();
    expect(execution.wo.wo_status).toBe(5);
  });

  it('keeps its own tasks when another work order was opened above it and the network is gone', async () => {
    await open({ wo: { wo_status: '5' as never }, tasks: tasks(0) });
    const taskCtrl = TestBed.inject(TaskProvider);
    const own = execution.tasks;
    taskCtrl.task_data = [];
    fake.on(`GET ${M}/work_orders/7`, offline);
    await execution.display_wo();
    expect([execution.isOnGoing, execution.tasks, taskCtrl.task_data]).toEqual([true, own, own]);
  });

  describe('signed work', () => {
    const accept = async (on: Case, pad = signed) => {
      await open({ ...on, config: { 89: '1', ...on.config } });
      fake.on(`POST ${M}/work_orders/7/signature`, { data: { updated, employee: 'E9 Jo' } });
      TestBed.inject(Signatures).acceptancePad = pad;
      await TestBed.inject(Signatures).acceptanceSave();
    };

    it.each<[on: Case, says: string]>([
      [{ config: { 97: 'BD' } }, PHOTO],
      [{}, 'WO_NOT_STARTED'],
      [{ wo: { ...started, asset_authorisation_required: 2 } }, 'NOT_AUTHORIZED_YET'],
      [{ wo: started, config: { 6: '1' }, permits: permit(0) }, 'PLEASE_INPUT_FEEDBACK_CM'],
      [{ wo: started, permits: permit(0) }, 'NOT_AUTHORIZED_YET'],
      [{ wo: started, config: { 7: '2,3' } }, 'PLEASE_FILL_DOWNTIME'],
      [{ wo: { ...started, wo_downtime: '1:00' }, config: { 7: '2,3' } }, 'PLEASE_FILL_PROD_LOSSES'],
      [{ wo: started, config: { 21: '2' } }, 'FAILURE_ANALYSIS_NOT_FILLED'],
      [{ wo: preventive, config: { 22: '1' }, tasks: tasks(0) }, 'TASKS_NOT_FILLED'],
      [{ wo: started, employees: [running], answer: false }, 'WO_P.DIALOG.PEOPLE_WORK_HOUR_NOT_FILLED?'],
      [{ wo: started, employees: [worked], answer: false }, 'SURE_FINISH_WO?'],
    ])('is stopped: %j', async (on, says) => {
      await accept(on);
      expect(said).toEqual([says]);
      expect(writes()).toEqual([]);
    });

    it('is finished by the signature alone, which is asked for when the pad is empty', async () => {
      await accept({ wo: { ...started, wo_asset_id: 3 } });
      expect(writes().map(({ body }) => body)).toEqual([{ type: 2, data_URI: 'data:BB', wo_id: 7, asset_id: 3 }]);
      expect([execution.wo.wo_status, closed()]).toEqual([6, true]);
    });

    it('is not finished when nobody signs', async () => {
      const expand = vi.fn(async () => undefined);
      await accept({ wo: started }, { ...signed, isEmpty: true, expand });
      expect(expand).toHaveBeenCalledOnce();
      expect([said, writes()]).toEqual([[], []]);
    });

    it('waits without network as one signature, also the one that allows the start', async () => {
      await open({ wo: { asset_authorisation_required: 2 }, config: { 89: '1' } });
      fake.on('POST ', offline).on('PUT ', offline);
      const signatures = TestBed.inject(Signatures);
      await signatures.authorizationSave('data:AA');
      expect(execution.authorization).toMatchObject({ uploader: 'E9 Jo', base64: 'data:AA' });
      await TestBed.inject(StatusChange).updateWOstatus(5);
      signatures.acceptancePad = signed;
      await signatures.acceptanceSave();
      expect([execution.wo.wo_status, closed()]).toEqual([6, true]);
      const { sync_fa, sync_status } = TestBed.inject(TaskProvider);
      expect(sync_fa.entries).toMatchObject([{ type: 1 }, { type: 2, data_URI: 'data:BB' }]);
      expect(sync_status.entries).toMatchObject([{ s: 5 }]);
    });
  });

  describe('what is entered but not saved yet', () => {
    const SYNC = `PUT ${M}/sync`;
    const finished = { wo_status: 6 };
    const finish = () => TestBed.inject(StatusChange).updateWOstatus(6);
    const sign = () => TestBed.inject(Signatures).acceptanceSave();
    const confirm = async () => {
      vi.spyOn(TestBed.inject(Navigation), 'openModal').mockImplementation((async (
        _: string,
        form: { confirm: (send: () => Promise<unknown>) => Promise<boolean> },
      ) => form.confirm(() => TestBed.inject(EamServer).put(`${M}/work_orders/7/confirmation`, {}))) as never);
      await TestBed.inject(Closing).openModalConfirm();
    };
    const archive = () => TestBed.inject(Closing).archiveWO();
    const cancel = async () => {
      vi.spyOn(TestBed.inject(DialogProvider), 'stdPrompt').mockResolvedValue({ inputted_text: 'twice' });
      await TestBed.inject(Closing).cancelWO();
    };

    it.each<[what: string, on: Case, step: () => Promise<void>, request: string]>([
      ['a finish', { wo: started }, finish, 'PUT /work_orders_status/7'],
      ['a signature', { wo: started, config: { 6: '1', 89: '1' } }, sign, 'POST /signature'],
      ['a confirmation', { wo: finished }, confirm, 'PUT /confirmation'],
      ['an archiving', { wo: finished }, archive, 'DELETE /work_orders/7'],
      ['a cancellation', {}, cancel, 'PATCH /work_orders/7'],
    ])('goes before %s, which waits for a text that is refused', async (_, on, step, request) => {
      await open(on);
      fake
        .on('POST ', { data: { updated } })
        .on('DELETE ', { data: {} })
        .on('PATCH ', { data: { apiVersion: '1' } });
      TestBed.inject(Signatures).acceptancePad = signed;
      execution.newFeedback = 'Chain greased';
      fake.on(SYNC, refused);
      await step().catch(() => undefined);
      expect([writes().length, execution.newFeedback, closed()]).toEqual([1, 'Chain greased', false]);

      fake.on(SYNC, { data: {} });
      await step();
      expect(execution.wo.wo_feedback).toContain('Chain greased');
      expect(execution.newFeedback).toBe('');
      expect(fake.seen(request)).toHaveLength(1);
      expect(writes()).toHaveLength(3);
    });

    it.each<[what: string, on: Case, step: () => Promise<void>, request: string]>([
      ['a finish', { wo: started }, finish, 'PUT /work_orders_status/7'],
      ['a signature', { wo: started, config: { 89: '1' } }, sign, 'POST /signature'],
      ['an archiving', { wo: finished }, archive, 'DELETE /work_orders/7'],
    ])('stops %s that has waited for it, when it is refused', async (_, on, step, request) => {
      await open(on);
      let refuse!: () => void;
      const answer = new Promise((resolve) => (refuse = () => resolve(refused)));
      fake
        .on('POST ', { data: { updated } })
        .on('DELETE ', { data: {} })
        .on('PATCH ', () => answer);
      TestBed.inject(Signatures).acceptancePad = signed;
      const edit = { type: 'patch', wo_id: 7, data: { field: 'wo_ff_1', value: 'A' } } as const;
      const entered = TestBed.inject(TaskProvider)
        .saveEdit(edit)
        .catch(() => undefined);
      const deciding = step();
      await vi.waitFor(() => expect(fake.seen('PATCH ')).toHaveLength(1));
      refuse();
      await Promise.all([entered, deciding]);
      expect([fake.seen(request), said.at(-1), closed()]).toEqual([[], 'CHAT_P.NOT_SENT', false]);
      expect(execution.wo.wo_status).toBe(on.wo!.wo_status);

      await step();
      expect(fake.seen(request)).toHaveLength(1);
    });
  });

  describe('the end', () => {
    const workflows = (...numbers: number[]) =>
      (TestBed.inject(AuthProvider).workflows = numbers.map((i) => ({ i, v: 1 })) as never);

    it.each<[wo: Partial<WorkOrder>, workflow: number, may: boolean]>([
      [{ wo_status: 5 }, 10, false],
      [{ wo_status: 6 }, 10, true],
      [{ wo_status: 6 }, 9, false],
      [{ wo_status: 7, type_type: 'PREV' }, 9, true],
      [{ wo_status: 6, type_type: 'IMP' }, 21, true],
      [{ wo_status: 6, type_type: '' }, 21, false],
    ])('%j with workflow %i may be confirmed: %s', async (wo, workflow, may) => {
      await open({ wo });
      workflows(workflow);
      expect(TestBed.inject(Closing).canConfirm).toBe(may);
    });

    it.each<[config_28: string, wo: Partial<WorkOrder>, may: boolean]>([
      ['', { wo_status: 6 }, true],
      ['6,7,6', { wo_status: 6, type_type: 'PREV' }, false],
      ['6,7', { wo_status: 7, type_type: 'IMP' }, false],
    ])('"%s" lets %j be archived: %s', async (config_28, wo, may) => {
      await open({ wo, config: { 28: config_28 } });
      workflows(3);
      expect(TestBed.inject(Closing).canArchive).toBe(may);
    });

    it('archives after a question, and cancels for a reason', async () => {
      await open({ wo: { wo_status: 7, wo_confirmation: 1 } });
      fake.on(`DELETE ${M}/work_orders/7`, refused);
      const closing = TestBed.inject(Closing);
      await closing.archiveWO();
      expect(said).toEqual(['CONFIRMATION_BAD_SURE_ARCHIVE?', 'REFUSED']);
      const becomes = (wo_status: number, data: object) => () => {
        records.wo.wo_status = wo_status;
        return { data };
      };
      fake.on(`DELETE ${M}/work_orders/7`, becomes(8, {}));
      await closing.archiveWO();
      expect(fake.seen('DELETE /7')[1].query).toEqual({ action: 'archive' });
      expect([execution.wo.wo_status, closed()]).toEqual([8, true]);

      close.mockClear();
      said.length = 0;
      const prompt = vi.spyOn(TestBed.inject(DialogProvider), 'stdPrompt').mockResolvedValue({ inputted_text: ' ' });
      await closing.cancelWO();
      prompt.mockResolvedValue({ inputted_text: ' twice' });
      fake.on(`PATCH ${A}`, { data: {} });
      await closing.cancelWO();
      expect([said, closed()]).toEqual([['SORRY_NO_REASON', 'METHOD_NOT_ALLOWED'], false]);
      fake.on(`PATCH ${A}`, becomes(9, { apiVersion: '1' }));
      await closing.cancelWO();
      expect(fake.seen('PATCH /7')[1].body).toEqual({ field: 'wo_status', value: 9, description: ' twice' });
      expect([execution.wo.wo_status, closed()]).toEqual([9, true]);
    });
  });
});
