import { inject, Injectable } from '@angular/core';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { EamServer } from '../../../providers/server/eam-server';
import { Outbox } from '../../../providers/offline/outbox';
import { TIMEOUT } from '../../../providers/offline/queue-requests';
import { sameValue } from '../../../providers/same-value';
import { serverTime } from '../../../providers/server/server-time';
import type { EmployeeField, LineEdit, Queued } from '../../../providers/offline/entries';
import { hoursOf, isMadeBy, lineToSend, minuteOf } from '../../../providers/offline/lay-entry';
import { EditRequest, TaskProvider } from '../../../providers/offline/task-provider';
import { WORK_ORDERS, WORK_ORDERS_API } from '../../../providers/records/work-order-paths';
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
  private readonly outbox = inject(Outbox);

  /** All lines, each once: when an answer was lost, the server may have one that still waits. */
  get lines(): EmployeeLine[] {
    const waiting = this.newLines;
    const others = this.execution.employees.filter((line) => !waiting.some((edit) => isMadeBy(line, edit)));
    return [...others, ...this.employees_ns];
  }

  /** The lines that the server doesn't have yet. Of one that was changed on its way, the change. */
  get employees_ns(): EmployeeLine[] {
    return [...new Map(this.newLines.map(({ data }) => [data.timestamp, data])).values()];
  }

  private get newLines(): Queued<LineEdit>[] {
    return this.outbox
      .of('sync_fa')
      .filter(
        (edit): edit is Queued<LineEdit> =>
          edit.type === 'employee' && sameValue(edit.wo_id, this.execution.wo_id) && !edit.data.wo_employee_id,
      );
  }

  /** Whether the line is only on this device, and not just on its way. */
  isWaiting(line: EmployeeLine): boolean {
    return this.taskCtrl.sync_fa.entries.some((edit) => edit.type === 'employee' && edit.data === line);
  }

  /** Whether the user's own time runs already. */
  get isRunning(): boolean {
    const { id } = this.auth.preferences.user;
    return this.lines.some(
      (line) => sameValue(line.employee_id, id) && hasStarted(line) && line.wo_worked_hour == null,
    );
  }

  /** The work has begun: the user's time runs, on the line that waits for him or on a new one. */
  async addMyselfStart(): Promise<void> {
    const { id } = this.auth.preferences.user;
    const waiting = this.lines.find(
      (line) => sameValue(line.employee_id, id) && !hasStarted(line) && line.wo_worked_hour == null,
    );
    await (waiting ? this.starWorkedTime(waiting) : this.addMyself(true));
  }

  /** Adds the user, whose time runs from now on when he starts. */
  async addMyself(start: boolean): Promise<void> {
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
    await this.save({ data: line }, () => this.server.post(this.path, line, { timeout: TIMEOUT }));
  }

  async starWorkedTime(line: EmployeeLine): Promise<void> {
    const speciality_id = line.speciality_id || line.wo_employee_speciality_id;
    await this.change(line, { wo_worked_time: serverTime(), speciality_id });
  }

  async recordWorkedHour(line: EmployeeLine): Promise<void> {
    const { wo_worked_time } = line;
    await this.change(line, { wo_worked_time, wo_worked_hour: workedHours(wo_worked_time || '') });
  }

  async remove({ wo_employee_id, timestamp }: EmployeeLine): Promise<void> {
    const { execution, taskCtrl } = this;
    if (wo_employee_id) {
      const path = `${WORK_ORDERS}/${execution.wo_id}/employees/${wo_employee_id}`;
      const isDeleted = await execution.change({
        about: ({ employees }) => {
          const line = employees.find((other) => sameValue(other.wo_employee_id, wo_employee_id));
          return line && [line.employee_id, minuteOf(line.wo_worked_time), hoursOf(line.wo_worked_hour)];
        },
        send: () => this.server.delete(path, { timeout: TIMEOUT }),
        deletes: true,
      });
      if (!isDeleted) return;
      void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
    }
    // What still waits of the line would find none, or make it anew.
    await taskCtrl.sync_fa.remove(
      (edit) =>
        edit.type === 'employee' &&
        (sameValue(edit.data.wo_employee_id, wo_employee_id) || sameValue(edit.data.timestamp, timestamp)),
    );
  }

  /** A line that the server has is changed there; another waits behind its own making. */
  private async change(line: EmployeeLine, changes: Partial<EmployeeLine>): Promise<void> {
    const data = { ...line, ...changes };
    if (!line.wo_employee_id) return this.save({ data });
    const path = `${this.path}/${line.wo_employee_id}`;
    const edit = { data, changed: Object.keys(changes) as EmployeeField[] };
    await this.save(edit, (kept, now) =>
      this.server.put(path, lineToSend(kept as LineEdit, now?.employees), { timeout: TIMEOUT }),
    );
  }

  private async save(edit: Pick<LineEdit, 'data' | 'changed'>, request?: EditRequest): Promise<void> {
    try {
      await this.taskCtrl.saveEdit({ type: 'employee', wo_id: this.execution.wo_id, ...edit }, request);
    } catch (failure) {
      this.dialogCtrl.handle_error(failure);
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
