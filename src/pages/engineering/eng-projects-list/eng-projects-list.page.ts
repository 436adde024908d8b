import { Component, inject } from '@angular/core';
import { serverList } from '../../../components/paged-list/server-list';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import type { Opening } from '../../../providers/navigation/pages';
import { RIGHTS } from '../../../providers/records/site-config';
import { ProjectHandBack, PROJECTS } from '../project';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    EngProjectsListPage: Opening;
  }
}

interface ProjectRow {
  code: string;
  name: string;
  status: number | string;
  time: string;
}

/** The engineering projects. */
@Component({
  selector: 'page-eng-projects-list',
  imports: [SCREEN_PARTS],
  template: `
    <page-header heading="LIST_OF_PROJECTS">
      @if (ur_36 > 1) {
        <ion-button [attr.aria-label]="'ADD' | translate" (click)="createProject()">
          <ion-icon slot="icon-only" name="add" />
        </ion-button>
      }
    </page-header>

    <paged-list>
      <ion-item *listRow="let project of projects" button [detail]="false" (click)="openProject(project)">
        <ion-label>
          <h2>{{ project.code }} {{ project.name }}</h2>
          <p>{{ project.time | time }}</p>
        </ion-label>
        <status-badge slot="end" of="project" [status]="project.status" />
      </ion-item>
    </paged-list>
  `,
})
export class EngProjectsListPage {
  private readonly navigation = inject(Navigation);
  readonly ur_36 = inject(AuthProvider).getUserRight(RIGHTS.projects);

  readonly projects = serverList<ProjectRow>(PROJECTS, undefined, { offlineWhen: 'network' });

  ionViewWillEnter(): void {
    const back = this.navigation.takeHandBack<ProjectHandBack>(this, 'project');
    this.projects.takeBack(back, (row, { name = row.name, status = row.status }) => ({ ...row, name, status }), 'code');
  }

  openProject({ code, name }: ProjectRow): void {
    void this.navigation.push('EngProjectsCreatePage', { code, name });
  }

  createProject(): void {
    void this.navigation.push('EngProjectsViewPage');
  }
}
