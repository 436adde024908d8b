import { Component, inject } from '@angular/core';
import { DateField } from '../../../components/date-field/date-field';
import { FreefieldRows, hasRequiredFields } from '../../../components/freefields/freefield-rows';
import { newRecord } from '../../../components/form/new-record';
import { LoadedForm } from '../../../components/load-state/loaded-form';
import { PickerRow } from '../../../components/picker-row/picker-row';
import { RichText } from '../../../components/rich-text/rich-text';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import type { CodeName } from '../../../providers/records/code-name';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Draft } from '../../../providers/draft';
import { Data, EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { Project, PROJECT_FORMS, ProjectHandBack, PROJECTS } from '../project';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    /** Without a code it makes a new project. */
    EngProjectsViewPage: Opening<{ project_code?: string }>;
  }
}

const projectPath = (code: string) => `${PROJECT_FORMS}/${encodeURIComponent(code)}`;

const NEW_PROJECT: Project = {
  project_id: null,
  project_code: '',
  project_name: '',
  project_location_id: null,
  project_manager_id: null,
  project_manager: '',
  project_budget: '',
  project_start_date: '',
  project_planned_end_date: '',
  project_adjusted_end_date: '',
  project_status: 0,
  project_validator: '',
  project_validation_time: '',
  project_closure_date: '',
  project_description: '',
  project_last_update_time: '',
  project_feedback: '',
  project_updater: '',
  location: '',
};

/** The form of a project, new or stored. What shows one is `EngProjectsCreatePage`. */
@Component({
  selector: 'page-eng-projects-view',
  imports: [SCREEN_PARTS, DateField, FreefieldRows, PickerRow, RichText],
  templateUrl: './eng-projects-view.page.html',
})
export class EngProjectsViewPage {
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  readonly freefields = inject(BasicDataProvider).getFreefields('eng_project');

  private readonly project_code = pageParams<'EngProjectsViewPage'>().project_code;
  readonly isStored = this.project_code !== undefined;
  readonly record = new LoadedForm(
    async () => (await this.server.get<Data<{ item: Project }>>(projectPath(this.project_code!))).data.item,
    () => `project ${this.project_code}`,
  );
  readonly saving = new Action();
  private readonly newProject = newRecord<Project>({
    list: PROJECTS,
    record: ({ code }) => projectPath(code),
    name: 'project_name',
    given: Object.keys(NEW_PROJECT) as (keyof Project)[],
  });
  private stored?: ProjectHandBack;

  constructor() {
    if (this.isStored) void this.record.load();
    else this.record.value = new Draft({ ...NEW_PROJECT });
  }

  isValid(item: Project): boolean {
    return Boolean(item.project_name && item.project_location_id) && hasRequiredFields(this.freefields, item);
  }

  setManager(item: Project, { id, code, name }: CodeName): void {
    Object.assign(item, { project_manager_id: id, project_manager: `${code} ${name}` });
  }

  setLocation(item: Project, { id, code, name }: CodeName): void {
    Object.assign(item, { project_location_id: id, location: `${code} ${name}` });
  }

  async saveItem(project: Draft<Project>): Promise<void> {
    const { value } = project;
    if (!this.isValid(value)) return;
    await this.saving.run(async () => {
      const code = this.project_code;
      if (code !== undefined) {
        await this.record.save((item) => this.server.put(projectPath(code), item));
        this.stored = { kind: 'project', id: code, name: project.toJSON().project_name };
        void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
        return;
      }
      const saved = project.saving();
      const post = () => this.server.post(`${PROJECT_FORMS}/`, value);
      await this.newProject.send(value, post, (stored) => {
        const { project_id, project_code } = stored;
        return this.server.put(projectPath(project_code!), { ...stored, ...value, project_id, project_code });
      });
      saved();
      // Its code is the server's.
      this.stored = { kind: 'project' };
      void this.dialogCtrl.stdAlert('SUCCESS', 'SUCCESSFULLY_SAVED', 'OK');
      await this.navigation.closePage(this);
    });
  }

  /** The list doesn't know a new project, and loads it; the details show a new name at once. */
  handBack(): ProjectHandBack | undefined {
    return this.stored;
  }
}
