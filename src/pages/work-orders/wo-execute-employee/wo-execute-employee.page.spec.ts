import { TestBed } from '@angular/core/testing';
import type { BasicData } from '../../../providers/records/basic-data';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { FakeServer } from '../../../testing/fake-server';
import { provideOpenPage, renderPage, textOf } from '../../../testing/render-page';
import { WoExecuteEmployeePage } from './wo-execute-employee.page';

describe('WoExecuteEmployeePage', () => {
  const times = { scheduled_time: 0, target_time: 0, start_time: '2026-03-01 08:00:00', last_start_time: 0 };
  const modal = () => vi.spyOn(TestBed.inject(Navigation), 'openModal');

  function open(params: object, hidden = '') {
    TestBed.configureTestingModule({ providers: [provideOpenPage] });
    TestBed.inject(BasicDataProvider).basic_data = {
      config: [{ id: 51, value: hidden }],
      specialities: [
        { id: 1, code: 'MEC', name: 'Mechanics' },
        { id: 2, code: 'ELE', name: 'Electrics' },
      ],
    } as Partial<BasicData> as BasicData;
    return renderPage(WoExecuteEmployeePage, { wo_id: 7, asset_code: 'P-1', employee: {}, times, ...params });
  }

  it.each([
    ['ELE', 1, 1],
    ['ELE', 0, 2],
    ['', 0, 1],
    ['XXX', undefined, undefined],
  ])('gives a new line its employee, for work of "%s" by one of trade %s', async (speciality_code, spe_id, trade) => {
    const { componentInstance: page } = open({ speciality_code });
    modal().mockResolvedValue({ id: 9, code: 'E9', name: 'Jo', spe_id });
    page.ionViewDidEnter();
    await vi.waitFor(() => expect(page.line.employee_id).toBe(9));
    expect(page.speciality?.id).toBe(trade);
  });

  it('has nothing to lose when a question for hours is answered with none', async () => {
    const { componentInstance: page } = open({ employee: { employee_id: 9 } });
    const ask = modal().mockResolvedValue({ field: 'wo_worked_hour', value: '' });
    await page.dw('wo_worked_hour');
    expect(await page.canLeave('back')).toBe(true);
    ask.mockResolvedValue({ field: 'wo_worked_hour', value: '01:00' });
    await page.dw('wo_worked_hour');
    ask.mockResolvedValue({ field: 'wo_worked_hour', value: '' });
    await page.dw('wo_worked_hour');
    expect(page.line.wo_worked_hour).toBe('');
  });

  it('saves a line of the server, and leaves the given one as it was', async () => {
    const employee = {
      wo_employee_id: 5,
      employee_id: 9,
      wo_employee_speciality_id: 1,
      wo_allocated_time: '2026-03-01 07:30:00',
      wo_allocated_hour: null,
      wo_worked_time: '0000-00-00 00:00:00',
    };
    const before = structuredClone(employee);
    const fixture = open({ employee }, '0,1');
    await vi.waitFor(() => expect(textOf(fixture)).not.toContain('ALLOCATED_HOURS'));
    expect(textOf(fixture)).toContain('WORKED_HOURS');
    const page = fixture.componentInstance;
    // A colleague has recorded his hours meanwhile.
    const now = { ...employee, wo_worked_time: '2026-03-01 08:00:00', wo_worked_hour: '3:30' };
    const fake = new FakeServer().on('GET ', { employees: [now] }).on('POST ', { data: { id: 0 } });
    page.line.wo_allocated_hour = '2:00';
    const close = vi.spyOn(TestBed.inject(Navigation), 'closePage').mockResolvedValue();
    await page.saveE();
    const [{ path, body }] = fake.seen('POST ');
    expect(path).toBe('/tarvo/mobile/api/v1/maintenance/work_orders/7/employees');
    expect(body).toEqual({ ...now, wo_allocated_hour: '2:00', wo_id: 7 });
    expect(close).toHaveBeenCalledWith(page);
    expect(employee).toEqual(before);

    // What is typed during the save has yet to follow.
    close.mockClear();
    fake.on('POST ', () => {
      page.line.wo_allocated_hour = '4:00';
      return { data: { id: 0 } };
    });
    page.line.wo_allocated_hour = '3:00';
    await page.saveE();
    expect(close).not.toHaveBeenCalled();
    await page.saveE();
    expect(fake.seen('POST ').at(-1)!.body).toMatchObject({ wo_allocated_hour: '4:00' });
    expect(close).toHaveBeenCalled();
  });
});
