import { Component, inject } from '@angular/core';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { RecordHead } from '../../../components/record-head';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { day, freefieldRows, ValueRow } from '../../../components/value-rows';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Data, EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { RunningSaves } from '../../../providers/running-saves';
import { sameValue } from '../../../providers/same-value';
import { CONFIG, RIGHTS, WORKFLOWS } from '../../../providers/records/site-config';
import { openWorkOrder } from '../../work-orders/open-work-order';
import { CLOSED, Project, ProjectHandBack, PROJECTS, SUBMITTED } from '../project';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    EngProjectsCreatePage: Opening<{ code: string; name?: string }>;
  }
}

interface ProjectWorkOrder {
  wo_id: number;
  wo_name: string;
  wo_status: number;
  wo_schedule_time: string;
}

/** Shows one project with its work orders, and moves it on. Its form is `EngProjectsViewPage`. */
@Component({
  selector: 'page-eng-projects-create',
  imports: [SCREEN_PARTS, RecordHead],
  templateUrl: './eng-projects-create.page.html',
})
export class EngProjectsCreatePage {
  private readonly server = inject(EamServer);
  private readonly saves = inject(RunningSaves);
  private readonly auth = inject(AuthProvider);
  private readonly basicCtrl = inject(BasicDataProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly freefields = this.basicCtrl.getFreefields('eng_project');

  readonly ur_36 = this.auth.getUserRight(RIGHTS.projects);
  readonly wf_05 = this.auth.getWorkflow(WORKFLOWS.create_work_orders);
  readonly wf_07 = this.auth.getWorkflow(WORKFLOWS.validate_projects);
  readonly config_67 = this.basicCtrl.config(CONFIG.managers_validate);

  /** Shows while the project loads. */
  protected readonly opened = pageParams<'EngProjectsCreatePage'>();
  private readonly path = `${PROJECTS}/${encodeURIComponent(this.opened.code)}`;
  readonly record = new LoadedRecord(
    async () => {
      type Reply = Data<{ item: Project; details: ProjectWorkOrder[] }>;
      return (await this.server.get<Reply>(this.path)).data;
    },
    () => `project ${this.opened.code}`,
  );

  /** Also brings what the form and the work orders have changed. */
  ionViewWillEnter(): void {
    const saved = this.navigation.takeHandBack<ProjectHandBack>(this, 'project', this.opened.code);
    // The list would get the old name from a user who goes on back before the answer.
    if (saved?.name && this.record.value) this.record.value.item.project_name = saved.name;
    void this.record.load();
  }

  isOpen({ project_status }: Project): boolean {
    return Number(project_status) < CLOSED;
  }

  mayValidate({ project_status, project_manager_id }: Project): boolean {
    const isManager = sameValue(project_manager_id, this.auth.preferences.user.id);
    return Number(project_status) <= SUBMITTED && (this.wf_07 === 1 || (Number(this.config_67) === 1 && isManager));
  }

  rows(project: Project): ValueRow[] {
    return [
      ['PROJECT_MANAGER', project.project_manager],
      ['PROJECT_P.START_DATE', day(project.project_start_date)],
      ['PROJECT_P.PLANNED_END_DATE', day(project.project_planned_end_date)],
      ['PROJECT_P.ADJUSTED_END_DATE', day(project.project_adjusted_end_date)],
      ...freefieldRows(this.freefields, project),
    ];
  }

  /** Its work orders go on by themselves. */
  async decide(action: 'valid' | 'closure'): Promise<void> {
    await this.record.change({
      ask: () => this.dialogCtrl.stdConfirm('CONFIRM', 'ARE_YOU_SURE', 'OK', 'CANCEL'),
      send: this.saves.unlessFailed(`project ${this.opened.code}`, () => this.server.patch(this.path, { action })),
      about: ({ item }) => item,
    });
  }

  openWO(wo: ProjectWorkOrder): void {
    void openWorkOrder(this.navigation, wo);
  }

  newWorkOrder({ project_id }: Project): void {
    if (project_id !== null) void this.navigation.push('WoCreatePage', { wo_project_id: project_id });
  }

  editProject({ project_code }: Project): void {
    void this.navigation.push('EngProjectsViewPage', { project_code });
  }

  handBack(): ProjectHandBack | undefined {
    const project = this.record.value?.item;
    if (!project) return undefined;
    const { project_code: id, project_name: name, project_status: status } = project;
    return { kind: 'project', id, name, status };
  }
}
