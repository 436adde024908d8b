import { inject } from '@angular/core';
import { DataServiceProvider } from '../../../providers/data-service-provider';
import { DeviceStorage } from '../../../providers/device-storage';
import { DialogProvider } from '../../../providers/dialog-provider';
import { EamServer, MOBILE } from '../../../providers/eam-server';
import { sameValue } from '../../../providers/same-value';
import { StoredWorkOrder, WorkOrderBundle, workOrderKey } from '../work-order';
import { WorkOrderListItem } from '../work-order-list-item';

const LIFETIME = 12 * 3_600_000;

/** The work orders that the device keeps for work without network. */
export class OfflineCopies {
  private readonly server = inject(EamServer);
  private readonly storage = inject(DeviceStorage);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly dataService = inject(DataServiceProvider);

  /** The ids that are being downloaded. */
  readonly coming = new Set<number>();

  get any(): boolean {
    return this.dataService.wo_downloaded.length > 0;
  }

  has(id: number): boolean {
    return this.dataService.wo_downloaded.some((downloaded) => sameValue(downloaded, id));
  }

  /** Fetches a fresh copy; false when there is none, or when it is on its way already. */
  async download(id: number): Promise<boolean> {
    if (this.coming.has(id)) return false;
    this.coming.add(id);
    try {
      const copy = await this.server.get<WorkOrderBundle>(`${MOBILE}/maintenance/work_orders/${id}`, {
        timeout: 10_000,
      });
      const stored: StoredWorkOrder = { ...copy, expires: Date.now() + LIFETIME };
      await this.storage.set(workOrderKey(id), stored);
      this.dataService.wo_downloaded.push(id);
      void this.dialogCtrl.presentToast('WORK_ORDER_DOWNLOADED');
      return true;
    } catch (failure) {
      this.dialogCtrl.handle_error(failure);
      return false;
    } finally {
      this.coming.delete(id);
    }
  }

  async rows(): Promise<WorkOrderListItem[]> {
    const keys = (await this.storage.keys()).filter((key) => key.startsWith(workOrderKey('')));
    const copies = await Promise.all(keys.map((key) => this.storage.get<Partial<StoredWorkOrder>>(key)));
    return copies.flatMap((copy) => {
      if (!copy?.wo) return [];
      const { wo_id, wo_name, wo_status, wo_schedule_time, asset_code, asset_name } = copy.wo;
      return {
        id: wo_id,
        name: wo_name,
        status: wo_status,
        time: String(wo_schedule_time || ''),
        asset: `${asset_code} ${asset_name}`,
        downloaded: true,
      };
    });
  }
}
