import { inject, Injectable } from '@angular/core';
import dayjs from 'dayjs';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { Action } from '../../../providers/action';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import type { Attachment } from '../../../providers/records/attachment';
import type { CodeName } from '../../../providers/records/code-name';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Draft } from '../../../providers/draft';
import { Data, EamServer } from '../../../providers/server/eam-server';
import { LanguageProvider } from '../../../providers/language-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { OpenPage, pageParams } from '../../../providers/navigation/open-page';
import { minuteOf } from '../../../providers/offline/lay-entry';
import { isOffline } from '../../../providers/server/request-failure';
import { RunningSaves } from '../../../providers/running-saves';
import { sameValue } from '../../../providers/same-value';
import { toLocalIso } from '../../../providers/server/server-time';
import { LOOKUP, SentOnce } from '../../../providers/server/sent-once';
import { CONFIG, WORKFLOWS } from '../../../providers/records/site-config';
import { WORK_ORDERS } from '../../../providers/records/work-order-paths';
import type { EmployeeLine, WorkOrderBundle } from '../../work-orders/work-order';
import { CANCELLED, CREATED, MaintenanceRequest, RequestRecords, REQUESTS, VALIDATED } from '../request';

interface ShownRequest extends RequestRecords {
  api_version: number;
}

interface Plan {
  responsible?: CodeName;
  mr_speciality_id: number | null;
  wo_schedule_time: string;
  wo_target_time: string;
}

/** How long the work is thought to take, until somebody knows better. */
const PROPOSED_MINUTES = 120;

/** The request on the screen, the decision about it, and the planning of the work order that an accepted one becomes. */
@Injectable()
export class RequestValidation {
  private readonly server = inject(EamServer);
  private readonly saves = inject(RunningSaves);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly basicCtrl = inject(BasicDataProvider);
  private readonly navigation = inject(Navigation);
  private readonly page = inject(OpenPage);
  private readonly language = inject(LanguageProvider);
  private readonly auth = inject(AuthProvider);
  readonly wf_01 = this.auth.getWorkflow(WORKFLOWS.validate_requests);
  private readonly wf_22 = this.auth.getWorkflow(WORKFLOWS.allocate_work_orders);
  readonly specialities = this.basicCtrl.basic_data?.specialities ?? [];

  private readonly params = pageParams<'MrViewPage'>();
  readonly mr_id = this.params.mr_id ?? this.params.id;
  readonly record = new LoadedRecord<ShownRequest>(
    async () => {
      const data = await this.read();
      const mr = { ...data.mr, mr_status: Number(data.mr.mr_status) };
      return {
        mr,
        mr_attachments: data.attachments,
        wo_attachments: data.wo_attachments ?? [],
        api_version: data.v ?? 1,
      };
    },
    () => `mr ${this.mr_id}`,
    ({ mr }) => this.follow(mr),
  );

  technician?: CodeName;
  readonly plan = new Draft<Plan>({ mr_speciality_id: null, wo_schedule_time: '', wo_target_time: '' });

  /** The request names only the first of those who do the work. */
  private readonly allocation = new SentOnce<EmployeeLine, EmployeeLine>(
    'wo_employee_id',
    async () => (await this.server.get<Pick<WorkOrderBundle, 'employees'>>(this.order, LOOKUP)).employees,
    (added, sent) =>
      added.find(
        (line) =>
          sameValue(line.employee_id, sent.employee_id) &&
          minuteOf(line.wo_allocated_time) === minuteOf(sent.wo_allocated_time),
      ),
  );

  readonly saving = new Action();
  private wo_not_scheduled = false;
  private need_to_allocate = false;
  private show_allocate = false;
  /** About the work, typed and not saved yet. */
  newFeedback = '';
  /** The status that the user has given it here. */
  decided?: number;
  /** The server has accepted it for the user, or may have: the next reading tells. */
  private isAccepting = false;
  /** Of a refusal that the server hasn't taken yet. */
  private reason = '';

  private get mr(): MaintenanceRequest | undefined {
    return this.record.value?.mr;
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
    const isAccepted = await this.record.change({
      ask: () => this.dialogCtrl.stdConfirm('ACCEPT_MR', 'ARE_YOU_SURE', 'ACCEPT_MR', 'CANCEL'),
      send: this.saves.unlessFailed(`mr ${this.mr_id}`, () => this.accept()),
      about: ({ mr }) => mr,
    });
    if (isAccepted) void this.dialogCtrl.presentToast('SUCCESSFULLY_SAVED');
    return isAccepted;
  }

  private async accept(): Promise<void> {
    try {
      await this.decide({ mr_status: VALIDATED });
      this.isAccepting = true;
    } catch (failure) {
      this.isAccepting = isOffline(failure);
      throw failure;
    }
  }

  /** How an accepted request may be planned, until somebody knows better. */
  private propose(): void {
    const now = dayjs();
    const { id, code, name } = this.auth.preferences.user;
    Object.assign(this.plan.value, {
      responsible: { id, code, name },
      wo_schedule_time: toLocalIso(now.toDate()),
      wo_target_time: toLocalIso(now.add(PROPOSED_MINUTES, 'minute').toDate()),
    });
    if (!['', '0'].includes(this.basicCtrl.config(CONFIG.allocate_to_validator))) this.technician = { id, code, name };
    this.wo_not_scheduled = true;
  }

  /** Also takes back a request of one's own. */
  async declineMR(): Promise<void> {
    const isDeclined = await this.record.change({
      ask: () => this.askForReason(),
      send: (cancel_description) => this.decide({ mr_status: CANCELLED, cancel_description }),
      about: ({ mr }) => mr,
    });
    if (isDeclined) await this.close();
  }

  /** Says whether it is now to be settled who does the work. */
  async scheduleWO(): Promise<boolean> {
    if (!this.isValid) return false;
    await this.saving.run(async () => {
      const saving = this.plan.store(
        async () => this.planOf((await this.read()).mr),
        ({ responsible, ...plan }) =>
          this.server.put(`${this.order}/schedule`, { wo_responsible_id: responsible?.id, ...plan }),
      );
      await this.record.announce(saving);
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
    const line = {
      employee_id,
      wo_allocated_time: wo_schedule_time,
      wo_allocated_hour: `${Math.floor(minutes / 60)}:${String(minutes % 60).padStart(2, '0')}`,
      wo_employee_speciality_id: mr_speciality_id,
    };
    const isAllocated = await this.record.change({
      send: () =>
        this.allocation.send(
          line,
          () => this.allocate(line),
          ({ wo_employee_id }) => this.allocate({ ...line, wo_employee_id }),
        ),
      about: ({ mr }) => mr.wo_technician_id,
    });
    if (!isAllocated) return;
    this.show_allocate = this.need_to_allocate = false;
    await this.close();
  }

  private allocate(line: EmployeeLine): Promise<object> {
    return this.server.post(`${this.order}/employees`, line);
  }

  private async askForReason(): Promise<string | undefined> {
    const [title, ok] = this.wf_01 ? ['DECLINE_MR', 'DECLINE_MR'] : ['MR_P.CANCEL_REQUEST', 'OK'];
    let answer: false | { inputted_text: string };
    do answer = await this.dialogCtrl.stdPrompt(title, '', ok, 'CANCEL', 'REASON', this.reason);
    while (answer && !answer.inputted_text);
    if (!answer) return undefined;
    return (this.reason = answer.inputted_text);
  }

  private async decide(decision: { mr_status: number; cancel_description?: string }): Promise<void> {
    await this.server.put(`${REQUESTS}/${this.mr_id}/status/`, decision);
    this.decided = decision.mr_status;
  }

  private async read() {
    type Reply = Data<{ v?: number; mr: MaintenanceRequest; attachments: Attachment[]; wo_attachments?: Attachment[] }>;
    return (await this.server.get<Reply>(`${REQUESTS}/${this.mr_id}`)).data;
  }

  /** What the validator has planned and not saved yet outlives each reading. */
  private follow(mr: MaintenanceRequest): void {
    this.technician ??= person(mr.wo_technician_id, mr.wo_technician_code, mr.wo_technician_name);
    this.plan.follow(this.planOf(mr));
    if (this.isAccepting && mr.mr_status === VALIDATED) this.propose();
    this.isAccepting = false;
  }

  private planOf(mr: MaintenanceRequest): Plan {
    const preferred = this.auth.preferences.speciality.id;
    const requested = Number(mr.mr_speciality_id) || (preferred > 0 ? preferred : (this.specialities[0]?.id ?? null));
    return {
      responsible: person(mr.wo_responsible_id, mr.wo_responsible_code, mr.wo_responsible_name),
      // A request never tells for which speciality its work order was scheduled.
      mr_speciality_id: this.show_allocate ? this.plan.toJSON().mr_speciality_id : requested,
      wo_schedule_time: toLocalIso(mr.wo_schedule_time),
      wo_target_time: toLocalIso(mr.wo_target_time),
    };
  }

  private get order(): string {
    return `${WORK_ORDERS}/${this.mr?.wo_id}`;
  }

  /** What is typed and not saved keeps the screen open. */
  private async close(): Promise<void> {
    void this.dialogCtrl.presentToast('SUCCESSFULLY_SAVED');
    if (this.newFeedback || this.plan.changed) return;
    await this.navigation.closePage(this.page.instance ?? this);
  }
}

function person(id: number | null, code: string, name: string): CodeName | undefined {
  return Number(id) ? { id: Number(id), code, name } : undefined;
}
