import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { PageHeader } from '../../../components/page-header/page-header';
import { ListRow } from '../../../components/paged-list/list-row';
import { PagedListComponent } from '../../../components/paged-list/paged-list.component';
import { TimePipe } from '../../../components/time.pipe';
import { MOBILE } from '../../../providers/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { WorkOrderStatusBadge } from '../../work-orders/status-badge';
import { WorkOrderPick } from '../picks';
import { serverList } from '../server-list';

interface WorkOrderRow extends WorkOrderPick {
  status: number;
  time: string;
  asset_code: string;
  asset_name: string;
}

/** Chooses a work order, to link it to the opener's record. */
@Component({
  selector: 'page-modal-search-wo',
  imports: [IonItem, IonLabel, ListRow, PagedListComponent, PageHeader, TimePipe, WorkOrderStatusBadge],
  changeDetection: ChangeDetectionStrategy.Eager,
  templateUrl: './modal-search-wo.page.html',
})
export class ModalSearchWoPage {
  private readonly navigation = inject(Navigation);

  readonly wos = serverList<WorkOrderRow>(`${MOBILE}/maintenance/work_orders`, (p, q) => ({ p, q }), {
    refreshesOffline: true,
  });

  constructor() {
    void this.wos.initializeList();
  }

  getItem({ id, code, name }: WorkOrderRow): void {
    void this.navigation.closePage(this, { id, code, name });
  }
}
