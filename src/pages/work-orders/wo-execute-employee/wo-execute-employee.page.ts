import { Component, inject } from '@angular/core';
import { DateField } from '../../../components/date-field/date-field';
import { PickerRow } from '../../../components/picker-row/picker-row';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import type { BasicCodeEntry } from '../../../providers/records/basic-data';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Draft } from '../../../providers/draft';
import { Navigation } from '../../../providers/navigation/navigation';
import { type Direction, pageParams } from '../../../providers/navigation/open-page';
import { sameValue } from '../../../providers/same-value';
import { isNoTime, toLocalIso } from '../../../providers/server/server-time';
import { CONFIG } from '../../../providers/records/site-config';
import { TaskProvider } from '../../../providers/offline/task-provider';
import type { EmployeeLine, WorkOrderTime } from '../work-order';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    WoExecuteEmployeePage: Opening<Params>;
  }
}

interface Params {
  wo_id: number;
  /** Empty for a new line. */
  employee: EmployeeLine;
  /** Of the work order. */
  speciality_code: string;
  asset_code: string;
  times: Record<'scheduled_time' | 'target_time' | 'start_time' | 'last_start_time', WorkOrderTime>;
}

/** Who works on a work order, when and for how long: one line of it. */
@Component({
  selector: 'page-wo-execute-employee',
  imports: [SCREEN_PARTS, DateField, PickerRow],
  templateUrl: './wo-execute-employee.page.html',
})
export class WoExecuteEmployeePage {
  private readonly navigation = inject(Navigation);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly taskCtrl = inject(TaskProvider);
  private readonly basicCtrl = inject(BasicDataProvider);
  private readonly params = pageParams<'WoExecuteEmployeePage'>();
  readonly saving = new Action();

  readonly specialities = this.basicCtrl.basic_data?.specialities ?? [];
  /** The opener's line stays as it is until this one is saved. */
  private readonly draft = new Draft(editable(this.params.employee));
  readonly line = this.draft.value;
  /** When the work was to begin, and when it did. */
  readonly proposed = proposals(this.params.times);
  private readonly hidden = this.basicCtrl.config(CONFIG.hidden_employee_fields).split(',');

  /** A new line begins with its employee. */
  ionViewDidEnter(): void {
    if (!this.line.employee_id) void this.openModalSearchE();
  }

  get speciality(): BasicCodeEntry | undefined {
    return this.specialities.find(({ id }) => sameValue(id, this.line.wo_employee_speciality_id));
  }

  canLeave(direction: Direction): boolean | Promise<boolean> {
    return this.dialogCtrl.mayLeave(direction, this.draft.changed);
  }

  /** Which rows the site leaves out: allocated time and hours, worked time and hours. */
  hide_field(position: number): boolean {
    return this.hidden[position] === '1';
  }

  async openModalSearchE(): Promise<void> {
    const { asset_code, wo_id } = this.params;
    const pick = await this.navigation.openModal('ModalSearchEmployeePage', { asset_code, wo_id });
    if (!pick) return;
    Object.assign(this.line, {
      employee_id: pick.id,
      employee_code: pick.code,
      employee_name: pick.name,
      wo_employee_speciality_id: pick.spe_id || this.usualSpeciality?.id,
    });
  }

  /** Proposes the planned time, or that since the start. */
  async dw(field: 'wo_allocated_hour' | 'wo_worked_hour'): Promise<void> {
    const pick = await this.navigation.openModal('ModalTimeInputPage', {
      field,
      current_value: this.line[field],
      times: this.params.times,
      wo_worked_time: this.line.wo_worked_time,
    });
    // No hours are no change to a line that has none.
    if (pick && pick.value !== (this.line[field] ?? '')) this.line[field] = pick.value;
  }

  /** Without network the line waits. */
  async saveE(): Promise<void> {
    await this.saving.run(async () => {
      const { line } = this;
      const { wo_id } = this.params;
      if (!line.wo_employee_id) line.timestamp ??= Date.now();
      const { wo_allocated_time, wo_worked_time } = line;
      const data = {
        ...line,
        wo_allocated_time: wo_allocated_time || undefined,
        wo_worked_time: wo_worked_time || undefined,
        wo_id,
      };
      const changed = line.wo_employee_id ? this.draft.changedNames : undefined;
      const saved = this.draft.saving();
      await this.taskCtrl.saveEdit({ type: 'employee', wo_id, data, changed });
      saved();
      // What was typed meanwhile has yet to be saved.
      if (!this.draft.changed) await this.navigation.closePage(this);
    });
  }

  /** The trade that the work order asks for. */
  private get usualSpeciality(): BasicCodeEntry | undefined {
    const { speciality_code } = this.params;
    return speciality_code ? this.specialities.find(({ code }) => code === speciality_code) : this.specialities[0];
  }
}

function proposals({ scheduled_time, start_time, last_start_time }: Params['times']) {
  const worked = isNoTime(last_start_time) ? start_time : last_start_time;
  return { allocated: toLocalIso(String(scheduled_time)), worked: toLocalIso(String(worked)) };
}

function editable(line: EmployeeLine) {
  return {
    ...line,
    wo_allocated_time: toLocalIso(String(line.wo_allocated_time ?? '')),
    wo_worked_time: toLocalIso(String(line.wo_worked_time ?? '')),
  };
}
