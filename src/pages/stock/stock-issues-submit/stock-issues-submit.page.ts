import { Component, inject } from '@angular/core';
import { RecordLabel } from '../../../components/record-label';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import type { CodeName } from '../../../providers/records/code-name';
import { API } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import { pickerList } from '../../pickers/picker-list';
import { WORKFLOWS } from '../../../providers/records/site-config';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    StockIssuesSubmitPage: Opening<{ stock_code: string; workflow: number }, CodeName>;
  }
}

/** Chooses who is to approve an issue, among those whom the server allows it for the stock. */
@Component({
  selector: 'page-stock-issues-submit',
  imports: [SCREEN_PARTS, RecordLabel],
  template: `
    <page-header heading="SUBMIT_ISSUE_TO" />
    <paged-list noSearch noRefresh>
      <ion-item *listRow="let person of validators" button [detail]="false" (click)="openItem(person)">
        <record-label [row]="person" />
      </ion-item>
    </paged-list>
  `,
})
export class StockIssuesSubmitPage {
  private readonly navigation = inject(Navigation);
  private readonly params = pageParams<'StockIssuesSubmitPage'>();

  readonly validators = pickerList<CodeName>(this.path, (page) => ({ p: page > 1 ? page : undefined }), {
    offlineWhen: 'networkOnly',
  });

  constructor() {
    void this.validators.initializeList();
  }

  openItem({ id, code, name }: CodeName): void {
    void this.navigation.closePage<'StockIssuesSubmitPage'>(this, { id, code, name });
  }

  private get path(): string {
    const { stock_code, workflow } = this.params;
    const list = workflow === WORKFLOWS.pre_approve_issues ? 'pre_issues' : 'issues';
    return `${API}/stock/list/${encodeURIComponent(stock_code)}/validators/${list}`;
  }
}
