import { inject } from '@angular/core';
import { DialogProvider } from '../../../providers/dialog-provider';
import { EamServer, MOBILE } from '../../../providers/server/eam-server';
import { TaskProvider } from '../../../providers/offline/task-provider';
import type { WorkOrderBundle } from '../work-order';
import { WorkOrderCopies } from '../../../providers/offline/work-order-copies';
import type { WorkOrderListItem } from '../lists/work-order-list-item';

/** What the list takes along for work without network. */
export class OfflineCopies {
  private readonly server = inject(EamServer);
  private readonly copies = inject(WorkOrderCopies);
  private readonly taskCtrl = inject(TaskProvider);
  private readonly dialogCtrl = inject(DialogProvider);

  /** The ids that are being downloaded. */
  readonly coming = new Set<number>();

  get any(): boolean {
    return this.copies.any;
  }

  has(id: number): boolean {
    return this.copies.has(id);
  }

  /** Fetches a fresh copy. */
  async download(id: number): Promise<void> {
    if (this.coming.has(id)) return;
    this.coming.add(id);
    try {
      const copy = await this.server.get<WorkOrderBundle>(`${MOBILE}/maintenance/work_orders/${id}`, {
        timeout: 10_000,
      });
      await this.copies.keep(id, copy);
      void this.dialogCtrl.presentToast('WORK_ORDER_DOWNLOADED');
    } catch (failure) {
      this.dialogCtrl.handle_error(failure);
    } finally {
      this.coming.delete(id);
    }
  }

  async rows(): Promise<WorkOrderListItem[]> {
    return (await this.copies.all<WorkOrderBundle>()).map(({ wo }) => ({
      id: wo.wo_id,
      name: wo.wo_name,
      status: this.taskCtrl.statusOf(wo.wo_id, wo.wo_status),
      time: String(wo.wo_schedule_time || ''),
      asset: `${wo.asset_code} ${wo.asset_name}`,
    }));
  }
}
