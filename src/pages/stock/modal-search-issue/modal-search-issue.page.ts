import { Component, inject } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Navigation } from '../../../providers/navigation/navigation';
import type { Opening } from '../../../providers/navigation/pages';
import { pickerList } from '../../pickers/picker-list';
import { ISSUES } from '../issue';
import type { IssuePick } from '../return';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalSearchIssuePage: Opening<Record<string, never>, IssuePick>;
  }
}

interface IssueRow extends IssuePick {
  employee_code: string;
  employee_name: string;
  status: number;
  destination: string;
  time: string;
}

/** Chooses an issue whose parts have left the stock. */
@Component({
  selector: 'page-modal-search-issue',
  imports: [SCREEN_PARTS],
  template: `
    <page-header heading="SELECT_A_ISSUE" />
    <paged-list noRefresh>
      <ion-item *listRow="let issue of issues" button [detail]="false" (click)="getIssue(issue)">
        <ion-label>
          <h2>{{ issue.code }} - {{ issue.employee_code }} {{ issue.employee_name }}</h2>
          <p>{{ issue.destination }}</p>
          <p>{{ issue.time | time }}</p>
        </ion-label>
        <status-badge of="document" slot="end" [status]="issue.status" />
      </ion-item>
    </paged-list>
  `,
})
export class ModalSearchIssuePage {
  private readonly navigation = inject(Navigation);

  readonly issues = pickerList<IssueRow>(ISSUES, (page, q) => ({ page, status: 6, q }), {
    onePage: true,
    offlineWhen: 'failure',
  });

  constructor() {
    void this.issues.initializeList();
  }

  getIssue({ id, code, employee }: IssueRow): void {
    void this.navigation.closePage<'ModalSearchIssuePage'>(this, { id, code, employee });
  }
}
