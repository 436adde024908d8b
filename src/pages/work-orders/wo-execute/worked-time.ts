import { inject, Injectable } from '@angular/core';
import { AuthProvider } from '../../../providers/auth-provider';
import { BasicDataProvider } from '../../../providers/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Data, EamServer } from '../../../providers/eam-server';
import { sameSubject } from '../../../providers/offline/entries';
import { sameValue } from '../../../providers/same-value';
import { serverTime } from '../../../providers/server-time';
import { TaskProvider } from '../../../providers/task-provider';
import { WORK_ORDERS, WORK_ORDERS_API } from '../../../providers/work-order-paths';
import type { EmployeeLine } from '../work-order';
import { WorkOrderExecution } from './execution';
import { hasStarted, workedHours } from './worked-hours';

const NO_TIME = '0000-00-00 00:00:00';

/** Who works on the work order and since when, with and without network. */
@Injectable()
export class WorkedTime {
  private readonly server = inject(EamServer);
  private readonly taskCtrl = inject(TaskProvider);
  private readonly basicCtrl = inject(BasicDataProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly auth = inject(AuthProvider);
  private readonly execution = inject(WorkOrderExecution);

  /** The lines that the server doesn't have yet live in the queue alone. */
  get employees_ns(): EmployeeLine[] {
    return this.taskCtrl.sync_fa.entries.flatMap((edit) =>
      edit.type === 'employee' && sameValue(edit.wo_id, this.execution.wo_id) && !edit.data.wo_employee_id
        ? [edit.data]
        : [],
    );
  }

  /** The work has begun: the user's time runs, on the line that waits for him or on a new one. */
  async addMyselfStart(): Promise<void> {
    const { id } = this.auth.preferences.user;
    const waiting = this.execution.employees.find(
      (line) => sameValue(line.employee_id, id) && !hasStarted(line) && line.wo_worked_hour == null,
    );
    await (waiting ? this.starWorkedTime(waiting) : this.addMyself(true));
  }

  /** Adds the user, whose time runs from now on when he starts. */
  async addMyself(start: boolean): Promise<void> {
    const { wo_id } = this.execution;
    const { user } = this.auth.preferences;
    const speciality = this.speciality;
    const line = {
      wo_employee_id: null,
      employee_id: user.id,
      employee_code: user.code,
      employee_name: user.name,
      speciality_id: speciality,
      wo_employee_speciality_id: speciality,
      wo_allocated_time: NO_TIME,
      wo_allocated_hour: null,
      wo_worked_time: start ? serverTime() : NO_TIME,
      wo_worked_hour: null,
      timestamp: Date.now(),
    };
    try {
      const reply = await this.taskCtrl.sync_fa.send({ type: 'employee', wo_id, data: line }, () =>
        this.server.post<Data<{ id: number }>>(this.path, line),
      );
      if (reply) this.execution.employees.push({ ...line, wo_employee_id: reply.data.id, timestamp: undefined });
    } catch (failure) {
      this.dialogCtrl.handle_error(failure);
    }
  }

  async starWorkedTime(line: EmployeeLine): Promise<void> {
    const speciality_id = line.speciality_id || line.wo_employee_speciality_id;
    await this.change(line, { wo_worked_time: serverTime(), speciality_id });
  }

  async recordWorkedHour(line: EmployeeLine): Promise<void> {
    const hours = workedHours(line.wo_worked_time || '');
    const isSaved = await this.change(line, { wo_worked_hour: hours });
    // The server keeps no seconds.
    if (isSaved) line.wo_worked_hour = hours.slice(0, -3);
  }

  async remove({ wo_employee_id, timestamp }: EmployeeLine): Promise<void> {
    const { execution, taskCtrl } = this;
    const { wo_id } = execution;
    if (wo_employee_id) {
      await this.server.delete(`${WORK_ORDERS}/${wo_id}/employees/${wo_employee_id}`);
      execution.employees = execution.employees.filter((line) => line.wo_employee_id !== wo_employee_id);
      void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
    }
    // What still waits of the line would find none, or make it anew.
    const line = { type: 'employee', wo_id, data: { wo_employee_id, timestamp } } as const;
    await taskCtrl.sync_fa.remove((edit) => sameSubject(edit, line));
  }

  /** The line shows the change at once; a refusal takes it back. True when the server has it. */
  private async change(line: EmployeeLine, changes: Partial<EmployeeLine>): Promise<boolean> {
    const { wo_id } = this.execution;
    const edit = { type: 'employee', wo_id, data: { ...line, ...changes } } as const;
    if (!line.wo_employee_id) {
      await this.taskCtrl.sync_fa.add(edit);
      return false;
    }
    const before = { ...line };
    Object.assign(line, changes);
    try {
      const path = `${this.path}/${line.wo_employee_id}`;
      return !!(await this.taskCtrl.sync_fa.send(edit, () => this.server.put<object>(path, edit.data)));
    } catch (failure) {
      Object.assign(line, before);
      this.dialogCtrl.handle_error(failure);
      return false;
    }
  }

  private get path(): string {
    return `${WORK_ORDERS_API}/${this.execution.wo_id}/employees`;
  }

  /** The trade in which the user works here. */
  private get speciality(): number | null {
    const { speciality } = this.auth.preferences;
    const [first] = this.basicCtrl.basic_data?.specialities ?? [];
    return this.execution.wo.wo_speciality_id || speciality.id || first?.id || null;
  }
}
