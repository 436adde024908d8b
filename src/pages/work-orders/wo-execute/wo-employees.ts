import { Component, inject } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { SwipeRow } from '../../../components/swipe-row/swipe-row';
import { Action } from '../../../providers/action';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { WORKFLOWS } from '../../../providers/records/site-config';
import type { EmployeeLine } from '../work-order';
import { WorkOrderExecution } from './execution';
import { hasStarted } from './worked-hours';
import { WorkedTime } from './worked-time';
import { RecordSection } from '../../../components/record-section/record-section';

/** So long after a tap another one on its place is still meant for what stood there, in milliseconds. */
const DOUBLE_TAP = 1000;

/** Who works on it, and for how long. */
@Component({
  selector: 'wo-employees',
  imports: [SCREEN_PARTS, IonBadge, SwipeRow, RecordSection],
  templateUrl: './wo-employees.html',
})
export class WorkOrderEmployees {
  protected readonly execution = inject(WorkOrderExecution);
  protected readonly workedTime = inject(WorkedTime);
  private readonly navigation = inject(Navigation);
  protected readonly wf_22 = Number(inject(AuthProvider).getWorkflow(WORKFLOWS.allocate_work_orders)) === 1;
  protected readonly adding = new Action();
  protected readonly deleting = new Action();
  protected readonly hasStarted = hasStarted;
  /** Runs while a double tap would hit what has come under the finger: "Stop" after "Start", or a new line. */
  protected tapping?: ReturnType<typeof setTimeout>;

  /** A line that waits for the network can be taken back by whoever made it. */
  mayDelete({ wo_employee_id }: EmployeeLine): boolean {
    return !wo_employee_id || (this.wf_22 && this.execution.mayWork);
  }

  addMyself(): void {
    this.noteTap();
    void this.adding.run(() => this.workedTime.addMyself(false));
  }

  /** Opens a line, or a new one. */
  async openModalEmp(line: EmployeeLine = {}): Promise<void> {
    const { wo_id, wo, mayWork } = this.execution;
    // A tap on a button that is off arrives at its row.
    if (!mayWork || this.tapping) return;
    await this.navigation.openModal('WoExecuteEmployeePage', {
      wo_id,
      employee: line,
      speciality_code: wo.speciality_code,
      asset_code: wo.asset_code,
      times: {
        scheduled_time: wo.wo_schedule_time,
        target_time: wo.wo_target_time,
        start_time: wo.wo_start_time,
        last_start_time: wo.wo_last_start_time,
      },
    });
  }

  start(line: EmployeeLine): void {
    this.noteTap();
    void this.workedTime.starWorkedTime(line);
  }

  deleteEmployee(line: EmployeeLine): void {
    void this.deleting.run(() => this.workedTime.remove(line));
  }

  private noteTap(): void {
    clearTimeout(this.tapping);
    this.tapping = setTimeout(() => (this.tapping = undefined), DOUBLE_TAP);
  }
}
