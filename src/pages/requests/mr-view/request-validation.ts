import { inject, Injectable } from '@angular/core';
import dayjs from 'dayjs';
import { Action } from '../../../providers/action';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import type { CodeName } from '../../../providers/records/code-name';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Draft } from '../../../providers/draft';
import { Data, EamServer, MOBILE } from '../../../providers/server/eam-server';
import { LanguageProvider } from '../../../providers/language-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { OpenPage } from '../../../providers/navigation/open-page';
import { sameValue } from '../../../providers/same-value';
import { SentOnce } from '../../../providers/server/sent-once';
import { toLocalIso } from '../../../providers/server/server-time';
import { CONFIG, WORKFLOWS } from '../../../providers/records/site-config';
import { CANCELLED, CREATED, MaintenanceRequest, REQUESTS, VALIDATED } from '../request';

interface Plan {
  responsible?: CodeName;
  mr_speciality_id: number | null;
  wo_schedule_time: string;
  wo_target_time: string;
}

/** How long the work is thought to take, until somebody knows better. */
const PROPOSED_MINUTES = 120;

/** The decision about a request, and the planning of the work order that an accepted one becomes. */
@Injectable()
export class RequestValidation {
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly basicCtrl = inject(BasicDataProvider);
  private readonly navigation = inject(Navigation);
  private readonly page = inject(OpenPage);
  private readonly language = inject(LanguageProvider);
  private readonly auth = inject(AuthProvider);
  readonly wf_01 = this.auth.getWorkflow(WORKFLOWS.validate_requests);
  private readonly wf_22 = this.auth.getWorkflow(WORKFLOWS.allocate_work_orders);
  readonly specialities = this.basicCtrl.basic_data?.specialities ?? [];

  private mr?: MaintenanceRequest;
  technician?: CodeName;
  readonly plan = new Draft<Plan>({ mr_speciality_id: null, wo_schedule_time: '', wo_target_time: '' });

  readonly validating = new Action();
  readonly saving = new Action();
  private wo_not_scheduled = false;
  private need_to_allocate = false;
  private show_allocate = false;
  private readonly allocation = new SentOnce(async (employee_id: number) => {
    const { wo_technician_id } = await this.read(this.mr!);
    return sameValue(wo_technician_id, employee_id);
  });
  /** Of a refusal that the server hasn't taken yet. */
  private reason = '';

  open(mr: MaintenanceRequest): void {
    this.mr = mr;
    this.technician = person(mr.wo_technician_id, mr.wo_technician_code, mr.wo_technician_name);
    const preferred = this.auth.preferences.speciality.id;
    this.plan.load({
      responsible: person(mr.wo_responsible_id, mr.wo_responsible_code, mr.wo_responsible_name),
      mr_speciality_id: Number(mr.mr_speciality_id) || (preferred > 0 ? preferred : (this.specialities[0]?.id ?? null)),
      wo_schedule_time: toLocalIso(mr.wo_schedule_time),
      wo_target_time: toLocalIso(mr.wo_target_time),
    });
  }

  /** The work order is the validator's to plan until the work is done. */
  get isPlanning(): boolean {
    return this.wf_01 > 0 && this.mr?.mr_status === VALIDATED && Number(this.mr.wo_status ?? 0) < 6;
  }

  /** Who does the work is asked once it is settled when. */
  get isAllocating(): boolean {
    return this.isPlanning && this.show_allocate && this.wf_22 === 1;
  }

  get next(): 'decide' | 'schedule' | 'allocate' | undefined {
    if (this.wf_01 > 0 && this.mr?.mr_status === CREATED) return 'decide';
    if (!this.isPlanning) return undefined;
    return this.isAllocating && !this.plan.changed ? 'allocate' : 'schedule';
  }

  get isValid(): boolean {
    const { responsible, mr_speciality_id, wo_schedule_time, wo_target_time } = this.plan.value;
    return Boolean(responsible && mr_speciality_id && wo_schedule_time && wo_target_time >= wo_schedule_time);
  }

  /** A target that would then lie before the start moves along with it. */
  schedule(time: string): void {
    const { plan } = this;
    const { wo_schedule_time: before, wo_target_time: target } = plan.value;
    const minutes = before && target > before ? dayjs(target).diff(before, 'minute') : PROPOSED_MINUTES;
    plan.value.wo_schedule_time = time;
    if (time && target && target <= time) {
      plan.value.wo_target_time = toLocalIso(dayjs(time).add(minutes, 'minute').toDate());
    }
  }

  /** What to ask a validator who leaves in the middle of it; "" for nothing. */
  get unfinished(): string {
    if (this.wo_not_scheduled) return 'MR_P.DIALOG.LEAVE_WO_NOT_SCHEDULED';
    const asks = this.language.current === 'cn' && this.need_to_allocate && this.wf_22 === 1;
    return asks ? 'MR_P.DIALOG.LEAVE_WO_NOT_ALLOCATED' : '';
  }

  /** Says whether the request has become a work order. */
  async acceptMR(): Promise<boolean> {
    const { mr } = this;
    if (!mr || !(await this.dialogCtrl.stdConfirm('CONFIRM', 'MR_P.DIALOG.SURE_ACCEPT', 'VALID', 'CANCEL')))
      return false;
    const accepted = await this.validating.run(async () => {
      const decided = await this.decide(mr, { mr_status: VALIDATED });
      const now = dayjs();
      this.plan.value.wo_schedule_time = toLocalIso(now.toDate());
      this.plan.value.wo_target_time = toLocalIso(now.add(PROPOSED_MINUTES, 'minute').toDate());
      const { id, code, name } = this.auth.preferences.user;
      this.plan.value.responsible = { id, code, name };
      if (!['', '0'].includes(this.basicCtrl.config(CONFIG.allocate_to_validator)))
        this.technician = { id, code, name };
      mr.mr_status = Number(decided.mr_status);
      mr.wo_id = decided.wo_id;
      this.wo_not_scheduled = true;
      void this.dialogCtrl.presentToast('SUCCESSFULLY_SAVED');
      return true;
    });
    return accepted ?? false;
  }

  /** Also takes back a request of one's own. An empty reason is asked for again. */
  async declineMR(): Promise<void> {
    const { mr } = this;
    const ask = () => this.dialogCtrl.stdPrompt('FEEDBACK', '', 'DECLINE_MR', 'CANCEL', 'REASON', this.reason);
    let answer = await ask();
    while (answer && !answer.inputted_text) answer = await ask();
    if (!mr || !answer) return;
    const cancel_description = (this.reason = answer.inputted_text);
    await this.validating.run(async () => {
      const { mr_status } = await this.decide(mr, { mr_status: CANCELLED, cancel_description });
      mr.mr_status = Number(mr_status);
      await this.close();
    });
  }

  /** Says whether it is now to be settled who does the work. */
  async scheduleWO(): Promise<boolean> {
    if (!this.isValid) return false;
    await this.saving.run(async () => {
      const saved = this.plan.saving();
      const { responsible, ...plan } = this.plan.value;
      await this.server.put(`${this.order}/schedule`, { wo_responsible_id: responsible?.id, ...plan });
      saved();
      this.wo_not_scheduled = false;
      const allocates = this.basicCtrl.config(CONFIG.allocate_requests);
      if (allocates !== '' && Number(allocates) === 0) return this.close();
      this.show_allocate = this.need_to_allocate = true;
      void this.dialogCtrl.presentToast('SUCCESSFULLY_SAVED');
    });
    return this.next === 'allocate';
  }

  async allocateWO(): Promise<void> {
    const employee_id = this.technician?.id;
    if (!employee_id) return;
    const { mr_speciality_id, wo_schedule_time, wo_target_time } = this.plan.value;
    const minutes = dayjs(wo_target_time).diff(wo_schedule_time, 'minute');
    await this.saving.run(async () => {
      const line = {
        employee_id,
        wo_allocated_time: wo_schedule_time,
        wo_allocated_hour: `${Math.floor(minutes / 60)}:${String(minutes % 60).padStart(2, '0')}`,
        wo_employee_speciality_id: mr_speciality_id,
      };
      await this.allocation.send(employee_id, () => this.server.post(`${this.order}/employees`, line));
      this.need_to_allocate = false;
      await this.close();
    });
  }

  /** What the server refuses may be a decision that it has taken already, and whose answer was lost. */
  private async decide(mr: MaintenanceRequest, decision: { mr_status: number; cancel_description?: string }) {
    type Decided = Pick<MaintenanceRequest, 'mr_status' | 'wo_id'>;
    try {
      return (await this.server.put<Data<Decided>>(`${REQUESTS}/${mr.mr_id}/status/`, decision)).data;
    } catch (failure) {
      const now = await this.read(mr).catch(() => undefined);
      if (!now || !sameValue(now.mr_status, decision.mr_status)) throw failure;
      return now;
    }
  }

  private async read({ mr_id }: MaintenanceRequest): Promise<MaintenanceRequest> {
    type Reply = Data<{ mr: MaintenanceRequest }>;
    return (await this.server.get<Reply>(`${REQUESTS}/${mr_id}`, { timeout: 5_000 })).data.mr;
  }

  private get order(): string {
    return `${MOBILE}/maintenance/work_orders/${this.mr?.wo_id}`;
  }

  private async close(): Promise<void> {
    void this.dialogCtrl.presentToast('SUCCESSFULLY_SAVED');
    await this.navigation.closePage(this.page.instance ?? this);
  }
}

function person(id: number | null, code: string, name: string): CodeName | undefined {
  return Number(id) ? { id: Number(id), code, name } : undefined;
}
