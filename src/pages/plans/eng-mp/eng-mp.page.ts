import { Component, inject } from '@angular/core';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { RecordHead } from '../../../components/record-head';
import { RecordSection } from '../../../components/record-section/record-section';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { freefieldRows, ValueRow } from '../../../components/value-rows';
import { Action } from '../../../providers/action';
import { AuthProvider } from '../../../providers/auth-provider';
import { BasicDataProvider } from '../../../providers/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Data, EamServer } from '../../../providers/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { isOffline } from '../../../providers/request-failure';
import { WORKFLOWS } from '../../../providers/site-config';
import { TaskGroupHeading } from '../../work-orders/task-group-heading';
import { TaskLabel } from '../../work-orders/task-label';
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
  private readonly freefields = inject(BasicDataProvider).getFreefields('eng_maintenance_plan');
  readonly wf_02 = this.auth.getWorkflow(WORKFLOWS.release_plans);

  readonly mp_code: string;
  /** Until the plan is there, what the opener knows of it. */
  private readonly mp_name: string;

  readonly record = new LoadedRecord(() => this.load());
  /** After a release; the picker still begins at the date that came with the plan. */
  private next_date?: string;

  shownGroup?: Section;
  shownTaskGroup?: number;

  readonly releasing = new Action();
  /** The answer to a release was lost: only the plan itself can tell whether there is a work order. */
  private isUncertain = false;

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
      ['NEXT_DATE', this.auth.convertTime(this.next_date ?? mp.mp_next_date)],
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

  /** Makes a work order of the plan at a date that the user chooses. */
  async releaseMP(plan: PlanBundle): Promise<void> {
    await this.releasing.run(async () => {
      const { mp_name, mp_next_date } = plan.mp;
      if (this.isUncertain && (await this.findLost())) return;
      const pick = await this.navigation.openModal('EngMpReleasePage', { mp_next_date });
      if (!pick) return;
      type Released = Data<{ wo_id: number; mp_next_date: string }>;
      const path = `${PLANS}/${encodeURIComponent(this.mp_code)}/release/`;
      try {
        const { data } = await this.server.post<Released>(path, { mp_next_date: pick.value });
        plan.wos = [...this.wos, { id: data.wo_id, name: mp_name, status: 0, time: pick.value }];
        this.next_date = data.mp_next_date;
        this.toggleGroup('wos');
      } catch (failure) {
        this.isUncertain = isOffline(failure);
        throw failure;
      }
    });
  }

  openHistory(): void {
    void this.navigation.push('EngMpHistoryPage', { mp_code: this.mp_code });
  }

  openWOList(wo: PlanWorkOrder): void {
    void this.navigation.push('WoExecutePage', { ...wo });
  }

  /** Whether the release that had no answer has made a work order after all: then it is shown. */
  private async findLost(): Promise<boolean> {
    const known = this.wos;
    this.record.value = await this.load();
    this.next_date = undefined;
    this.isUncertain = false;
    const isReleased = this.wos.some(({ id }) => !known.some((wo) => wo.id === id));
    if (isReleased) this.shownGroup = 'wos';
    return isReleased;
  }

  private async load(): Promise<PlanBundle> {
    const path = `${PLANS}/${encodeURIComponent(this.mp_code)}`;
    return (await this.server.get<Data<PlanBundle>>(path)).data;
  }
}
