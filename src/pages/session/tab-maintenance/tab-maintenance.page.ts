import { Component, inject } from '@angular/core';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { sameValue } from '../../../providers/same-value';
import { TaskProvider } from '../../../providers/offline/task-provider';
import { HomeTabFrame, Tile } from '../home-tab';
import { SyncTile } from './sync-tile';
import type { Destination, Opening, ParamsOf } from '../../../providers/navigation/pages';
import { RIGHTS, WORKFLOWS } from '../../../providers/records/site-config';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    TabMaintenancePage: Opening;
  }
}

/** The home tab of the work orders, and of what was done on them without network. */
@Component({
  selector: 'page-tab-maintenance',
  imports: [HomeTabFrame, SyncTile],
  template: `
    <home-tab heading="MAINTENANCE" [tiles]="tiles">
      <sync-tile />
    </home-tab>
  `,
})
export class TabMaintenancePage {
  private readonly auth = inject(AuthProvider);
  private readonly taskCtrl = inject(TaskProvider);

  private readonly creates = this.auth.getWorkflow(WORKFLOWS.create_work_orders) > 0;
  private readonly executes = this.auth.getUserRight(RIGHTS.execution) > 0;
  private readonly isResponsible = this.executes && sameValue(this.auth.preferences.user.role_can_be_wo_resp, 1);
  private readonly confirms =
    this.auth.getWorkflow(WORKFLOWS.confirm_work_orders) + this.auth.getWorkflow(WORKFLOWS.confirm_own_work_orders) > 0;

  // prettier-ignore
  readonly tiles: Tile[] = [
    { label: 'CREATE_WORK_ORDER', icon: 'build', shown: this.creates, page: 'WoCreatePage' },
    { label: 'WORK_ORDERS_I_CREATED', icon: 'clipboard', shown: this.creates, ...list('i_created'), total: () => this.nb_wo_created },
    { label: 'WORK_ORDERS_TO_EXECUTE', icon: 'file-tray-full', shown: this.executes, ...list('execute'), waiting: () => this.counters.nb_execute, total: () => this.counters.nb_execute_total },
    { label: 'ALL_WORK_ORDERS', icon: 'list', shown: this.auth.getWorkflow(WORKFLOWS.all_work_orders) > 0, ...list('all'), waiting: () => this.counters.nb_wo_to_do, total: () => this.counters.nb_wo },
    { label: 'WORK_ORDERS_RESPONSIBLE', icon: 'people', shown: this.isResponsible, ...list('responsible'), waiting: () => this.counters.nb_resp_to_do, total: () => this.counters.nb_resp },
    { label: 'WORK_ORDERS_TO_CONFIRM', icon: 'checkmark-circle', shown: this.confirms, ...list('confirm'), waiting: () => this.counters.nb_confirm },
    { label: 'HISTORY', icon: 'archive', shown: this.auth.getUserRight(RIGHTS.work_order_history) > 0, page: 'WoHistorySearchPage' },
    { label: 'WORK_PERMITS', icon: 'shield-checkmark', shown: this.auth.getUserRight(RIGHTS.work_permits) > 0, page: 'WoPermitsListPage', waiting: () => this.counters.nb_wp_valid },
  ];

  private get counters() {
    return this.auth.indicators;
  }

  /** Those that the server has, and those that wait on the device. */
  private get nb_wo_created(): number {
    return Number(this.counters.nb_created || 0) + this.taskCtrl.sync_new_wo.length;
  }

  ionViewWillEnter(): void {
    void this.auth.refreshIndicators(20);
  }
}

/** One of the roles in which a user has work orders. */
function list(page: ParamsOf<'WoListPage'>['page']): Destination<'WoListPage'> {
  return { page: 'WoListPage', params: { page } };
}
