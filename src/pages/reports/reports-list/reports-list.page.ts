import { Component, inject } from '@angular/core';
import { serverList } from '../../../components/paged-list/server-list';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Navigation } from '../../../providers/navigation/navigation';
import type { Opening } from '../../../providers/navigation/pages';
import { CustomizedReport, REPORTS } from '../report';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ReportsListPage: Opening;
  }
}

/** The reports that the site has put together. */
@Component({
  selector: 'page-reports-list',
  imports: [SCREEN_PARTS],
  template: `
    <page-header heading="REPORTS_LIST" />
    <paged-list noSearch noRefresh>
      <ion-item *listRow="let report of reports" button [detail]="false" (click)="openReport(report)">
        <ion-label>
          <h2>{{ report.report_name }}</h2>
        </ion-label>
      </ion-item>
    </paged-list>
  `,
})
export class ReportsListPage {
  private readonly navigation = inject(Navigation);

  readonly reports = serverList<CustomizedReport>(REPORTS, (p) => (p > 1 ? { p, q: '' } : undefined), {
    offlineWhen: 'network',
    lostOnNextPage: 'card',
  });

  constructor() {
    void this.reports.initializeList();
  }

  openReport(report: CustomizedReport): void {
    void this.navigation.push('ReportsViewPage', report);
  }
}
