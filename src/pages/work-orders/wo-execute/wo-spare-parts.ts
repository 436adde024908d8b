import { Component, inject } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { SwipeRow } from '../../../components/swipe-row/swipe-row';
import { Action } from '../../../providers/action';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Data, EamServer, Written } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { TIMEOUT } from '../../../providers/offline/queue-requests';
import { sameValue } from '../../../providers/same-value';
import { WORK_ORDERS } from '../../../providers/records/work-order-paths';
import { RIGHTS } from '../../../providers/records/site-config';
import type { SparePartLine } from '../work-order';
import { WorkOrderExecution } from './execution';
import { RecordSection } from '../../../components/record-section/record-section';

/** How parts come to the work: each way with its list and its form. */
interface Way {
  title: string;
  create: string;
  icon: string;
  list: 'PurchaseRequisitionsListPage' | 'StockIssuesListPage';
  form: 'PurchaseRequisitionsCreatePage' | 'StockIssuesCreatePage';
  canCreate: boolean;
}

/** More of them are slow to open, and seldom wanted. */
const MOST_LINES = 30;

/** The planned spare parts, and the way to requisitions and issues. */
@Component({
  selector: 'wo-spare-parts',
  imports: [SCREEN_PARTS, IonBadge, SwipeRow, RecordSection],
  templateUrl: './wo-spare-parts.html',
  styles: `
    ion-item ion-button {
      width: 52px;
      height: 48px;
      margin: 0;
      font-size: 1rem;
    }
  `,
})
export class WorkOrderSpareParts {
  protected readonly execution = inject(WorkOrderExecution);
  private readonly auth = inject(AuthProvider);
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  protected readonly MOST_LINES = MOST_LINES;
  protected showsAll = false;
  protected readonly deleting = new Action();
  protected readonly ways = this.openWays();

  protected isIssued({ issued_qty, wo_sp_planned_quantity }: SparePartLine): boolean {
    return Number(issued_qty) > 0 && Number(issued_qty) >= Number(wo_sp_planned_quantity);
  }

  /** Edits a line, or adds one. The list changes when the server has it. */
  async openModalSP(tapped?: SparePartLine): Promise<void> {
    const { wo, wo_id, mayWork } = this.execution;
    if (!mayWork) return;
    const line = tapped ? await this.latest(tapped) : { sp_code: '' };
    if (!line) return;
    const { wo_asset_id: asset_id, asset_code, asset_name } = wo;
    const params = { ...line, wo_id, asset_id, asset_code, asset_name };
    const saved = await this.navigation.openModal('WoExecuteSparePartPage', params);
    // It may have been saved, and then left with more.
    if (!saved) return this.execution.isOnTop ? this.execution.display_wo() : undefined;
    this.execution.outdate();
    const { spare_parts } = this.execution;
    const changed = spare_parts.find(isSame(saved));
    if (changed) Object.assign(changed, saved);
    else spare_parts.push(saved);
  }

  async deleteSP(line: SparePartLine): Promise<void> {
    await this.deleting.run(async () => {
      const path = `${WORK_ORDERS}/${this.execution.wo_id}/spare_parts/${line.wo_spare_part_id}`;
      let isIssued = false;
      const isDeleted = await this.execution.change({
        about: ({ spare_parts }) => plannedOf(spare_parts.find(isSame(line))),
        send: async () => {
          const { data } = await this.server.delete<Data<Written>>(path, { timeout: TIMEOUT });
          isIssued = Number(data.rowCount) === 0;
        },
        deletes: true,
      });
      if (isIssued) await this.dialogCtrl.presentToast('SPARE_PART_ALREADY_ISSUED');
      else if (isDeleted) await this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
    });
  }

  protected open(page: Way['list' | 'form']): void {
    const { wo_id, wo_name } = this.execution.wo;
    void this.navigation.push(page, { wo_id, wo_name });
  }

  /** The reading may bring what the user has just saved of the line. */
  private async latest(line: SparePartLine): Promise<SparePartLine | undefined> {
    const isHere = (await this.navigation.mayOpen('WoExecuteSparePartPage')) && (await this.execution.isCaughtUp());
    return isHere ? this.execution.spare_parts.find(isSame(line)) : undefined;
  }

  private openWays(): Way[] {
    const ur_32 = this.auth.getUserRight(RIGHTS.requisitions);
    const hasRequisitions = ur_32 > 0 && this.execution.config.config_80[0] === '1';
    const requisitions: Way = {
      title: 'REQUISITIONS',
      create: 'CREATE_REQUISITION',
      icon: 'document-text',
      list: 'PurchaseRequisitionsListPage',
      form: 'PurchaseRequisitionsCreatePage',
      canCreate: ur_32 > 1,
    };
    const issues: Way = {
      title: 'ISSUES',
      create: 'CREATE_ISSUE',
      icon: 'cube',
      list: 'StockIssuesListPage',
      form: 'StockIssuesCreatePage',
      canCreate: true,
    };
    return [...(hasRequisitions ? [requisitions] : []), ...(this.auth.getUserRight(RIGHTS.issues) > 1 ? [issues] : [])];
  }
}

function isSame({ wo_spare_part_id }: SparePartLine): (other: SparePartLine) => boolean {
  return (other) => sameValue(other.wo_spare_part_id, wo_spare_part_id);
}

function plannedOf(line?: SparePartLine): unknown {
  return (
    line && [line.sp_code, Number(line.wo_sp_planned_quantity), Number(line.issued_qty) || 0, line.wo_sp_remarks ?? '']
  );
}
