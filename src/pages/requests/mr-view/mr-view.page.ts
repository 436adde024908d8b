import { Component, ElementRef, inject, viewChild } from '@angular/core';
import { AttachmentList } from '../../../components/attachments/attachment-list';
import { LinkRow } from '../../../components/link-row';
import { PersonRow } from '../../../components/person-row';
import { RecordHead } from '../../../components/record-head';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { freefieldRows, ValueRow } from '../../../components/value-rows';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { TaskProvider } from '../../../providers/offline/task-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { Direction, pageParams } from '../../../providers/navigation/open-page';
import { sameValue } from '../../../providers/same-value';
import { mapDots } from '../../pickers/map-dot';
import { hasTaken, Verdict } from '../../work-orders/confirmation/confirmation';
import { GivenVerdict } from '../../work-orders/confirmation/given-verdict';
import { CREATED, isToConfirm, RequestHandBack, RequestListItem, RequestRecords, VALIDATED } from '../request';
import { RequestFeedback } from './mr-feedback';
import { RequestPlanning } from './mr-planning';
import { RequestValidation } from './request-validation';
import type { Either, Opening } from '../../../providers/navigation/pages';
import { CONFIG, hiddenRequestFields, RIGHTS } from '../../../providers/records/site-config';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    MrViewPage: Opening<Either<{ id: number } & Partial<RequestListItem>, { mr_id: number }>>;
  }
}

/** A request and what became of it. Its author follows it here, its validators decide and plan. */
@Component({
  selector: 'page-mr-view',
  imports: [
    SCREEN_PARTS,
    AttachmentList,
    GivenVerdict,
    LinkRow,
    PersonRow,
    RecordHead,
    RequestFeedback,
    RequestPlanning,
  ],
  providers: [RequestValidation],
  templateUrl: './mr-view.page.html',
})
export class MrViewPage {
  private readonly auth = inject(AuthProvider);
  private readonly basicCtrl = inject(BasicDataProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly taskCtrl = inject(TaskProvider);
  protected readonly validation = inject(RequestValidation);
  private readonly planning = viewChild(RequestPlanning, { read: ElementRef<HTMLElement> });

  /** A copy: the opener's row may change under the screen. */
  readonly current_mr = { ...pageParams<'MrViewPage'>() };
  readonly record = this.validation.record;

  private readonly user = this.auth.preferences.user;
  protected readonly ur_02 = this.auth.getUserRight(RIGHTS.work_orders);
  private readonly show_spe = [1, 2].includes(Number(this.basicCtrl.config(CONFIG.request_speciality)));
  protected readonly hidden = hiddenRequestFields(this.basicCtrl.config(CONFIG.hidden_request_fields));
  private readonly confirmsHere = ['', '0'].includes(this.basicCtrl.config(CONFIG.no_request_confirmation));

  constructor() {
    void this.record.load();
  }

  /** The form above may have changed the request and its files. */
  ionViewWillEnter(): void {
    const edited = this.navigation.takeHandBack<RequestHandBack>(this, 'mr', this.validation.mr_id);
    if (!edited) return;
    // Who goes back at once takes the new name along.
    if (this.data && edited.name) this.data.mr.mr_name = edited.name;
    void this.record.load();
  }

  protected get data(): RequestRecords | undefined {
    return this.record.value;
  }

  async canLeave(direction: Direction): Promise<boolean> {
    if (this.validation.newFeedback) return this.dialogCtrl.mayLeave(direction, true);
    const question = direction === 'back' && this.validation.unfinished;
    return !question || this.dialogCtrl.stdConfirm('CONFIRM', question, 'OK', 'CANCEL');
  }

  /** For the list below: how the request stands now. */
  handBack(): RequestHandBack | undefined {
    const { mr_id, decided } = this.validation;
    // Decided, but not read again since.
    if (!this.data) return decided === undefined ? undefined : { kind: 'mr', id: mr_id, status: decided };
    const { mr_id: id, mr_name: name, mr_status: status, mr_failure_time: time, ...mr } = this.data.mr;
    const { asset_code, asset_name, wo_status, can_confirm } = mr;
    return { kind: 'mr', id, name, status, time, asset_code, asset_name, wo_status, can_confirm };
  }

  protected get hasTimeline(): boolean {
    return this.data?.mr.mr_status === VALIDATED;
  }

  protected get hasPlace(): boolean {
    return !!this.data && mapDots(this.data.mr, '').length > 0;
  }

  protected get canEdit(): boolean {
    return this.data?.mr.mr_status === CREATED && sameValue(this.data.mr.employee_code, this.user.code);
  }

  protected get canCancel(): boolean {
    const { data, validation, user } = this;
    return data?.mr.mr_status === CREATED && !validation.wf_01 && sameValue(data.mr.mr_requester_id, user.id);
  }

  protected get canConfirm(): boolean {
    const { data, user, confirmsHere } = this;
    return !!data && isToConfirm(data.mr) && sameValue(data.mr.employee_code, user.code) && confirmsHere;
  }

  /** Validators have the form in its place until the work is done. */
  protected get showsWorkOrder(): boolean {
    const { mr_status, wo_status } = this.data!.mr;
    return (!this.validation.wf_01 && mr_status === VALIDATED) || Number(wo_status ?? 0) >= 6;
  }

  protected get details(): ValueRow[] {
    const { mr } = this.data!;
    const impact = this.basicCtrl.basic_data?.f_impacts?.find(({ id }) => sameValue(id, mr.mr_impact_function));
    const rows: (ValueRow | false)[] = [
      ['FAILURE_TIME', this.auth.convertTime(mr.mr_failure_time)],
      ['LOCATION', mr.location_code, mr.location_name],
      ['TYPE', mr.type_code, mr.type_name],
      ['PRIORITY', mr.priority_code, mr.priority_name],
      this.show_spe && ['SPECIALITY', mr.speciality_code, mr.speciality_name],
      !this.hidden.impact && ['FAILURE_IMPACT', impact && `${impact.id}. ${impact.name}`],
      !this.hidden.failure_mode && ['FAILURE_MODE', mr.fm_code, mr.fm_name],
      ...freefieldRows(this.basicCtrl.getFreefields('mr_list'), mr),
    ];
    return rows.filter((row) => row !== false);
  }

  protected get planned(): ValueRow[] {
    const { wo_schedule_time, wo_target_time, wo_finish_time } = this.data!.mr;
    return [
      ['SCHEDULE_TIME', this.auth.convertTime(wo_schedule_time)],
      ['TARGET_TIME', this.auth.convertTime(wo_target_time)],
      ['FINISH_TIME', this.auth.convertTime(wo_finish_time)],
    ];
  }

  getAsset(): void {
    const { asset_code: code, asset_name: name } = this.data!.mr;
    void this.navigation.push('AssetRegisterPage', { code, name });
  }

  openTimeline(): void {
    const id = this.data!.mr.wo_id;
    if (id) void this.navigation.openModal('ModalWoTimelinePage', { id });
  }

  openMap(): void {
    const dots = mapDots(this.data!.mr, this.dialogCtrl.text('REQUEST'));
    void this.navigation.openModal('ModalMapPage', { dots });
  }

  async updateMR(): Promise<void> {
    const data = await this.record.latest();
    if (data) await this.navigation.push('MrCreatePage', data);
  }

  openWO(): void {
    const id = this.data!.mr.wo_id;
    if (this.ur_02 && id) void this.navigation.push('WoExecutePage', { id });
  }

  openModalErrorMessage(): void {
    const id = this.data!.mr.mr_error_message_id;
    if (id && Number(id) > 0) void this.navigation.push('EngErrorMessageViewPage', { id });
  }

  async accept(): Promise<void> {
    if (await this.validation.acceptMR()) this.showPlanning();
  }

  async schedule(): Promise<void> {
    if (await this.validation.scheduleWO()) this.showPlanning();
  }

  /** What is to be settled next stands at the head of the planning, once it is drawn. */
  private showPlanning(): void {
    setTimeout(() => this.planning()?.nativeElement.scrollIntoView({ behavior: 'smooth' }));
  }

  async confirmWO(): Promise<void> {
    const wo_id = this.data?.mr.wo_id;
    if (!wo_id) return;
    // Before the reading: what arrives during it would be in neither, and the confirmation would undo it.
    const unsent = this.taskCtrl.unsentFieldsOf(wo_id);
    const { mr } = (await this.record.latest()) ?? {};
    if (!mr) return;
    const confirm = (send: () => Promise<unknown>, verdict: Verdict) =>
      this.record.change({
        about: ({ mr }) => [Number(mr.wo_status), Number(mr.wo_confirmation)],
        send: () => this.taskCtrl.inOrder(wo_id, send),
        hasArrived: (now, before) => hasTaken(verdict, now.mr, before.mr),
      });
    const params = { ...mr, ...unsent, wo_id, standing: () => this.data?.mr, confirm };
    if (await this.navigation.openModal('ModalWoConfirmPage', params)) return;
    // Downtime and losses have gone into the outbox as soon as they were entered.
    await this.record.announce(this.taskCtrl.inOrder(wo_id, async () => undefined)).catch(() => undefined);
  }
}
