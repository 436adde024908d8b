import { TestBed } from '@angular/core/testing';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { FakeServer } from '../../../testing/fake-server';
import { renderPage, tap, textOf } from '../../../testing/render-page';
import { WoHistoryPage } from './wo-history.page';

const task = { wo_task_id: 3, task_name: 'Read', task_result_code: '3', parameter_code: 'P1', parameter_unit: 'bar' };
const bundle = {
  item: {
    ...{ wo_id: 12, wo_name: 'Pump', wo_status: 9, fm_comment: 'mode', fmec_comment: 'mechanism', fc_comment: 'cause' },
    ...{
      fm_code: 'LEAK',
      wo_schedule_time: '0000-00-00 00:00:00',
      wo_error_message_id: 4,
      wo_downtime: '0:10',
      wo_prod_losses: '2',
    },
  },
  tasks: [{ asset: 'A1 Press', asset_task: [{ ...task, reading: 12.5 }] }],
  employees: [
    { employee_code: 'E1', wo_allocated_time: '2026-03-05 09:07:00', wo_worked_time: '' },
    { employee_code: 'E2', wo_allocated_time: '2026-03-05 09:07:00', wo_worked_time: '0', wo_worked_hour: '1:30' },
  ],
  spare_parts: [{ sp_code: 'S1', sp_name: 'Seal', sp_specification: '', wo_sp_planned_quantity: 1234.5 }],
};

describe('WoHistoryPage', () => {
  let config: Partial<Record<number, string>>;

  beforeEach(() => {
    config = {};
    vi.spyOn(TestBed.inject(BasicDataProvider), 'config').mockImplementation((id) => config[id] ?? '');
  });

  it('shows what was done, with the remarks that the site asks for', async () => {
    config = { 9: 'Scrap', 27: '1,0,1', 48: '3' };
    new FakeServer().on('GET /tarvo/mobile/api/v1/maintenance/history/12', { data: bundle });
    const push = vi.spyOn(TestBed.inject(Navigation), 'push').mockResolvedValue();
    const openModal = vi.spyOn(TestBed.inject(Navigation), 'openModal').mockResolvedValue(undefined);
    const fixture = renderPage(WoHistoryPage, { wo_id: 12, wo_name: 'Pump', id: 5, name: 'Other' });
    expect(textOf(fixture)).toContain('12 Pump');
    await vi.waitFor(() => expect(textOf(fixture)).toContain('9. CANCELLED'));

    const text = textOf(fixture);
    for (const part of ['1,234.50', 'WORKED_HOURS: 1:30', 'ALLOCATED_TIME: ', 'Scrap']) expect(text).toContain(part);
    expect(text).not.toContain('WORKED_TIME');
    expect(text).not.toMatch(/0000|undefined|null/);
    expect([text.includes(' mode '), text.includes(' mechanism '), text.includes(' cause ')]).toEqual([
      true,
      false,
      true,
    ]);

    tap(fixture, 'A1 Press', 'task-group-heading button');
    expect(textOf(fixture)).toContain('[12.5 bar] Read');
    tap(fixture, 'Read');
    expect(openModal).toHaveBeenCalledWith('WoHistoryTaskPage', { wo_task_id: 3 });
    tap(fixture, 'ERROR_MESSAGE');
    expect(push).toHaveBeenCalledWith('EngErrorMessageViewPage', { id: 4 });
  });

  it('keeps the name of the opened row when the work order does not load', async () => {
    new FakeServer().on('GET /tarvo', { error: { code: 500, message: 'No' } });
    const fixture = renderPage(WoHistoryPage, { wo_id: null, id: 5, name: 'Other' });
    await vi.waitFor(() => expect(textOf(fixture)).toMatch(/5 Other.*No.*RETRY/s));
  });
});
