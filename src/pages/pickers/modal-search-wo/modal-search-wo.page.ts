import { Component, inject } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { MOBILE } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { WorkOrderPick } from '../picks';
import { pickerList } from '../picker-list';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalSearchWoPage: Opening<Record<string, never>, WorkOrderPick>;
  }
}

interface WorkOrderRow extends WorkOrderPick {
  status: number;
  time: string;
  asset_code: string;
  asset_name: string;
}

/** Chooses a work order, to link it to the opener's record. */
@Component({
  selector: 'page-modal-search-wo',
  imports: [SCREEN_PARTS],
  templateUrl: './modal-search-wo.page.html',
})
export class ModalSearchWoPage {
  private readonly navigation = inject(Navigation);

  readonly wos = pickerList<WorkOrderRow>(`${MOBILE}/maintenance/work_orders`, (p, q) => ({ p, q }), {
    refreshesOffline: true,
  });

  constructor() {
    void this.wos.initializeList();
  }

  getItem({ id, code, name }: WorkOrderRow): void {
    void this.navigation.closePage<'ModalSearchWoPage'>(this, { id, code, name });
  }
}
