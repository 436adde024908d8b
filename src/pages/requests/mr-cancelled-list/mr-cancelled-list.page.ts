import { Component, inject } from '@angular/core';
import { serverList } from '../../../components/paged-list/server-list';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Navigation } from '../../../providers/navigation/navigation';
import { DECLINED_REQUESTS, RequestListItem } from '../request';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    MrCancelledListPage: Opening;
  }
}

type DeclinedRow = Pick<RequestListItem, 'id' | 'name' | 'asset_code' | 'asset_name' | 'time'>;

/** The requests that a validator declined. */
@Component({
  selector: 'page-mr-cancelled-list',
  imports: [SCREEN_PARTS],
  template: `
    <page-header heading="DECLINED_REQUESTS" />
    <paged-list>
      <ion-item *listRow="let item of items" button (click)="openItem(item)">
        <ion-label>
          <h2>{{ item.id }} {{ item.name }}</h2>
          <p>{{ item.asset_code }} {{ item.asset_name }}</p>
          <p>{{ item.time | time }}</p>
        </ion-label>
      </ion-item>
    </paged-list>
  `,
})
export class MrCancelledListPage {
  private readonly navigation = inject(Navigation);

  readonly items = serverList<DeclinedRow>(DECLINED_REQUESTS, undefined, {
    offlineWhen: 'network',
    lostOnRefresh: 'card',
    lostOnNextPage: 'card',
  });

  ionViewWillEnter(): void {
    if (!this.items.rows.length) void this.items.initializeList();
  }

  openItem(item: DeclinedRow): void {
    void this.navigation.push('MrCancelledViewPage', item);
  }
}
