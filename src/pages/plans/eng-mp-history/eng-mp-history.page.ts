import { Component, inject } from '@angular/core';
import { PagedList } from '../../../components/paged-list/paged-list';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { EamServer, Items } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { PLANS, PlanWorkOrder } from '../maintenance-plan';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    EngMpHistoryPage: Opening<{ mp_code: string }>;
  }
}

/** The closed work orders that came from a maintenance plan. */
@Component({
  selector: 'page-eng-mp-history',
  imports: [SCREEN_PARTS],
  template: `
    <page-header heading="HISTORY" />

    <paged-list>
      <ion-item *listRow="let wo of items" button [detail]="false" (click)="openItem(wo)">
        <ion-label>
          <h2>{{ wo.id }} {{ wo.name }}</h2>
          <p>{{ wo.time | time }}</p>
        </ion-label>
        <status-badge slot="end" of="work_order" [status]="wo.status" />
      </ion-item>
    </paged-list>
  `,
})
export class EngMpHistoryPage {
  private readonly server = inject(EamServer);
  private readonly navigation = inject(Navigation);
  private readonly path = `${PLANS}/${encodeURIComponent(pageParams<'EngMpHistoryPage'>().mp_code)}/history`;

  readonly items = new PagedList<PlanWorkOrder>({
    load: (page, text) => this.load(page, text),
    offlineWhen: 'network',
    lostOnRefresh: 'card',
    lostOnNextPage: 'card',
  });

  ionViewWillEnter(): void {
    void this.items.initializeList();
  }

  openItem(wo: PlanWorkOrder): void {
    void this.navigation.push('WoHistoryPage', { ...wo });
  }

  /** Years of history take the server a while. */
  private async load(p: number, q: string): Promise<PlanWorkOrder[]> {
    return (await this.server.get<Items<PlanWorkOrder>>(this.path, { query: { p, q } })).data.items;
  }
}
