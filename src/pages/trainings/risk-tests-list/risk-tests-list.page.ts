import { Component, inject } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Navigation } from '../../../providers/navigation/navigation';
import type { Opening } from '../../../providers/navigation/pages';
import { riskList } from '../risk-list';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    RiskTestsListPage: Opening;
  }
}

interface TestRow {
  id: number;
  name: string;
  /** The tested asset as people read it. */
  asset: string;
}

/** The regulatory tests of the plant's assets. */
@Component({
  selector: 'page-risk-tests-list',
  imports: [SCREEN_PARTS],
  template: `
    <page-header heading="MENU.TESTS" />
    <paged-list>
      <ion-item *listRow="let row of tests" button [detail]="false" (click)="getItem(row)">
        <ion-label>
          <h2>{{ row.id }} {{ row.name }}</h2>
          <p>{{ row.asset }}</p>
        </ion-label>
      </ion-item>
    </paged-list>
  `,
})
export class RiskTestsListPage {
  private readonly navigation = inject(Navigation);
  readonly tests = riskList<TestRow>('tests');

  ionViewWillEnter(): void {
    if (!this.tests.rows.length) void this.tests.initializeList();
  }

  getItem(row: TestRow): void {
    void this.navigation.push('RiskTestsPage', row);
  }
}
