import { Component, ElementRef, inject, viewChild } from '@angular/core';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { RecordHead } from '../../../components/record-head';
import { RecordSection } from '../../../components/record-section/record-section';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { freefieldRows, ValueRow } from '../../../components/value-rows';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Data, EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { looksSame } from '../../../providers/same-content';
import { toLocalIso } from '../../../providers/server/server-time';
import { WORKFLOWS } from '../../../providers/records/site-config';
import { TaskGroupHeading } from '../../work-orders/tasks/task-group-heading';
import { TaskLabel } from '../../work-orders/tasks/task-label';
import {
  BEHAVIORS,
  MaintenancePlan,
  PERIOD_UNITS,
  PLAN_STATUSES,
  PlanBundle,
  PLANS,
  PlanWorkOrder,
} from '../maintenance-plan';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    EngMpPage: Opening<{ code: string; name?: string } | { mp_code: string; mp_name?: string }>;
  }
}

type Section = 'tasks' | 'wos';

/** One maintenance plan: its tasks, the work orders made of it, and a new one by hand. */
@Component({
  selector: 'page-eng-mp',
  imports: [SCREEN_PARTS, RecordHead, RecordSection, TaskGroupHeading, TaskLabel],
  templateUrl: './eng-mp.page.html',
})
export class EngMpPage {
  private readonly server = inject(EamServer);
  private readonly auth = inject(AuthProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly orders = viewChild('orders', { read: ElementRef<HTMLElement> });
  private readonly freefields = inject(BasicDataProvider).getFreefields('eng_maintenance_plan');
  readonly wf_02 = this.auth.getWorkflow(WORKFLOWS.release_plans);

  readonly mp_code: string;
  /** Until the plan is there, what the opener knows of it. */
  private readonly mp_name: string;

  readonly record = new LoadedRecord(async () => (await this.server.get<Data<PlanBundle>>(this.path)).data);

  shownGroup?: Section;
  shownTaskGroup?: number;

  constructor() {
    const params = pageParams<'EngMpPage'>();
    const [code, name = ''] = 'code' in params ? [params.code, params.name] : [params.mp_code, params.mp_name];
    this.mp_code = code;
    this.mp_name = name;
    void this.record.load();
  }

  get wos(): PlanWorkOrder[] {
    return this.record.value?.wos ?? [];
  }

  get name(): string {
    return `${this.mp_code} ${this.record.value?.mp.mp_name ?? this.mp_name}`;
  }

  rows(mp: MaintenancePlan): ValueRow[] {
    const text = (key?: string) => key && this.dialogCtrl.text(key);
    return [
      ['ASSET', mp.mp_asset_code, mp.mp_asset_name],
      ['TYPE', mp.type_code, mp.type_name],
      ['PRIORITY', mp.priority_code, mp.priority_name],
      ['SPECIALITY', mp.speciality_code, mp.speciality_name],
      ['STATUS', `${mp.mp_status}.`, text(PLAN_STATUSES[mp.mp_status])],
      ['DURATION', mp.mp_duration],
      ['PERIOD', mp.mp_period, text(PERIOD_UNITS[mp.mp_period_unit])],
      ['BEHAVIOR', `${mp.mp_behavior}.`, text(BEHAVIORS[mp.mp_behavior])],
      ['LAST_OPERATION_TIME', this.auth.convertTime(mp.mp_last_finish_time)],
      ['NEXT_DATE', this.auth.convertTime(mp.mp_next_date)],
      ['PREPARATION', mp.mp_preparation, text('DAY_S')],
      ['RESPONSIBLE', mp.mp_responsible],
      ['COST_CENTER', mp.cost_center_code, mp.cost_center_name],
      ...freefieldRows(this.freefields, mp),
    ];
  }

  /** One section is open at a time. */
  toggleGroup(section: Section): void {
    this.shownGroup = this.shownGroup === section ? undefined : section;
  }

  toggleTaskGroup(group: number): void {
    this.shownTaskGroup = this.shownTaskGroup === group ? undefined : group;
  }

  /** Makes a work order of the plan at a date that the user chooses, and shows it. */
  async releaseMP(): Promise<void> {
    let before: number[] = [];
    let date = '';
    let released: number | undefined;
    const isReleased = await this.record.change({
      ask: () => {
        const { mp_next_date } = this.record.value!.mp;
        return this.navigation.openModal('EngMpReleasePage', { mp_next_date });
      },
      send: async ({ value: mp_next_date }) => {
        before = this.wos.map(({ id }) => id);
        date = toLocalIso(mp_next_date);
        type Released = Data<{ wo_id: number }>;
        released = (await this.server.post<Released>(`${this.path}/release/`, { mp_next_date })).data.wo_id;
      },
      about: ({ mp, wos }) => [mp.mp_next_date, wos?.map(({ id }) => id)],
    });
    if (!isReleased) return;
    // Without an answer: a colleague may have released the plan at another date meanwhile.
    released ??= this.wos.find(({ id, time }) => !before.includes(id) && (!date || looksSame(time, date)))?.id;
    if (released === undefined) return void this.dialogCtrl.presentToast('NO_NETWORK');
    void this.dialogCtrl.presentToast(this.dialogCtrl.text('WORK_ORDER_NO_CREATED', { id: String(released) }));
    this.shownGroup = 'wos';
    setTimeout(() => {
      const row = this.orders()?.nativeElement.querySelector(`[data-wo="${released}"]`);
      row?.scrollIntoView({ behavior: 'smooth', block: 'center' });
    });
  }

  openHistory(): void {
    void this.navigation.push('EngMpHistoryPage', { mp_code: this.mp_code });
  }

  openWOList(wo: PlanWorkOrder): void {
    void this.navigation.push('WoExecutePage', { ...wo });
  }

  private get path(): string {
    return `${PLANS}/${encodeURIComponent(this.mp_code)}`;
  }
}
