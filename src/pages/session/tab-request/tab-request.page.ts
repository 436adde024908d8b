import { Component, inject } from '@angular/core';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { HomeTabFrame, Tile } from '../home-tab';
import type { Opening } from '../../../providers/navigation/pages';
import { RIGHTS, WORKFLOWS } from '../../../providers/records/site-config';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    TabRequestPage: Opening;
  }
}

/** The home tab of the maintenance requests. */
@Component({
  selector: 'page-tab-request',
  imports: [HomeTabFrame],
  template: '<home-tab heading="REQUESTS" [tiles]="tiles" />',
})
export class TabRequestPage {
  private readonly auth = inject(AuthProvider);
  private readonly level = this.auth.getUserRight(RIGHTS.requests);
  private readonly validates = this.auth.getWorkflow(WORKFLOWS.validate_requests) > 0;

  // prettier-ignore
  readonly tiles: Tile[] = [
    { label: 'NEW_REQUEST', icon: 'warning', shown: this.level > 1, page: 'MrCreatePage' },
    { label: 'MY_REQUESTS', icon: 'document', shown: this.level > 1, page: 'MrListPage', params: { page: 'my_mr' }, total: () => this.counters.mr_created },
    { label: 'ALL_REQUESTS', icon: 'list', shown: this.auth.getWorkflow(WORKFLOWS.all_requests) > 0, page: 'MrListPage', params: { page: 'all' }, total: () => this.counters.nb_mr },
    { label: 'REQUESTS_TO_VALID', icon: 'checkbox', shown: this.validates, page: 'MrListPage', params: { page: 'to_val' }, waiting: () => this.counters.mr_valid },
    { label: 'DECLINED_REQUESTS', icon: 'trash', shown: this.level > 0 || this.validates, page: 'MrCancelledListPage' },
  ];

  private get counters() {
    return this.auth.indicators;
  }

  ionViewWillEnter(): void {
    void this.auth.refreshIndicators(10);
  }
}
