import { TestBed } from '@angular/core/testing';
import { TaskProvider } from '../../../providers/offline/task-provider';
import { A, employee, offline, openExecution } from '../../../testing/execution';
import { workedHours } from './worked-hours';
import { WorkedTime } from './worked-time';

describe('The worked time', () => {
  it.each([
    ['2026-03-01 08:00:00', '2026-03-01 10:05:09', '02:05:09'],
    ['2026-03-01 08:00', '2026-03-06 13:00:00', '125:00:00'],
    ['2026-03-01 08:00:00', '2026-03-01 08:59:59.600', '01:00:00'],
    ['2026-03-01 08:00:00', '2026-03-01 07:00:00', '00:00:00'],
  ])('from %s to %s is %s', (start, end, hours) => {
    expect(workedHours(start, new Date(end.replace(' ', 'T')))).toBe(hours);
  });

  const start = async (employees = [employee({})]) => {
    const screen = await openExecution({ employees });
    return { ...screen, work: TestBed.inject(WorkedTime), queue: TestBed.inject(TaskProvider).sync_fa };
  };
  const HOURS = /^\d\d:\d\d$/;

  it('is measured on the line of the server, and taken back when the server refuses it', async () => {
    const { fake, said, execution, work, queue } = await start();
    const [line] = execution.employees;
    await work.starWorkedTime(line);
    expect(fake.seen('PUT /employees/1')[0].body).toMatchObject({ employee_id: 9, speciality_id: 3 });

    fake.on('PUT ', { error: { code: 409, message: 'CLOSED' } });
    await work.recordWorkedHour(line);
    expect([line.wo_worked_hour, said]).toEqual([null, ['CLOSED']]);

    // Without network the hours wait; once the server has them, nothing older may follow.
    fake.on('PUT ', offline);
    await work.recordWorkedHour(line);
    expect(queue.entries).toMatchObject([{ data: { wo_employee_id: 1, wo_worked_hour: line.wo_worked_hour } }]);
    fake.on('PUT ', { data: {} });
    await work.recordWorkedHour(line);
    expect(line.wo_worked_hour).toMatch(HOURS);
    expect(queue).toHaveLength(0);
  });

  it('runs without network on a line that lives in the queue', async () => {
    const { fake, execution, work, queue } = await start([]);
    await queue.add([{ type: 'employee', wo_id: 8, data: { employee_id: 9, timestamp: 5 } }]);
    fake.on('POST ', offline);
    await work.addMyself(false);
    expect(work.employees_ns).toMatchObject([{ employee_code: 'E9', wo_worked_hour: null }]);
    await work.starWorkedTime(work.employees_ns[0]);
    await work.recordWorkedHour(work.employees_ns[0]);
    expect(work.employees_ns).toMatchObject([
      { wo_worked_time: expect.stringMatching(/^20/), wo_worked_hour: expect.stringMatching(/^00:00:\d\d$/) },
    ]);
    expect(queue.entries).toMatchObject([{ wo_id: 8, data: { timestamp: 5 } }, { wo_id: 7 }]);
    expect(execution.employees).toEqual([]);
  });

  it('lies over the line of the server until that has it', async () => {
    const { fake, execution, work, queue } = await start();
    fake.on('PUT ', offline);
    await work.starWorkedTime(execution.employees[0]);
    await execution.display_wo();
    expect(execution.employees).toHaveLength(1);
    expect(execution.employees[0].wo_worked_time).toMatch(/^20/);
    expect(work.employees_ns).toEqual([]);
    // Also when the server has refused it: it is still to be sent.
    queue.entries[0].queued.refusal = 'CLOSED';
    await execution.display_wo();
    expect(execution.employees[0].wo_worked_time).toMatch(/^20/);
  });

  it('sends what was changed out of reach, all of it, over what a colleague has done since', async () => {
    const { fake, execution, work, records } = await start();
    fake.on('PUT ', offline).on('POST ', offline);
    await work.starWorkedTime(execution.employees[0]);
    const [data] = structuredClone(execution.employees);
    const changed = ['wo_allocated_hour' as const];
    const taskCtrl = TestBed.inject(TaskProvider);
    await taskCtrl.saveEdit({ type: 'employee', wo_id: 7, data: { ...data, wo_allocated_hour: '2:00' }, changed });
    records.employees[0].wo_employee_speciality_id = 4;
    fake.on('POST ', { data: {} });
    await taskCtrl.sync();
    expect(fake.seen('POST /employees').at(-1)!.body).toMatchObject({
      wo_employee_speciality_id: 4,
      wo_allocated_hour: '2:00',
      wo_worked_time: data.wo_worked_time,
    });
  });

  it('leaves no line where the server refuses it', async () => {
    const { fake, said, execution, work, queue } = await start([]);
    fake.on(`POST ${A}/employees`, { error: { code: 403, message: 'NO' } });
    await work.addMyself(true);
    expect([said, execution.employees, queue.entries]).toEqual([['NO'], [], []]);
    expect(fake.seen(`POST ${A}`)[0].body).toMatchObject({ employee_id: 9, timestamp: expect.any(Number) });
  });
});
