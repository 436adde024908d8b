import { inject, Injectable } from '@angular/core';
import { DataServiceProvider } from '../../providers/data-service-provider';
import { DeviceStorage } from '../../providers/device-storage';
import { sameValue } from '../../providers/same-value';
import { ServiceUrlProvider } from '../../providers/service-url-provider';
import type { StoredWorkOrder, WorkOrderBundle } from './work-order';

const LIFETIME = 12 * 3_600_000;
const KEY = 'wo_';

/** The work orders that the device keeps for work without network. */
@Injectable({ providedIn: 'root' })
export class WorkOrderCopies {
  private readonly storage = inject(DeviceStorage);
  private readonly serviceURL = inject(ServiceUrlProvider);
  private readonly dataService = inject(DataServiceProvider);

  get any(): boolean {
    return this.dataService.wo_downloaded.length > 0;
  }

  has(wo_id: number): boolean {
    return this.dataService.wo_downloaded.some((id) => sameValue(id, wo_id));
  }

  async get(wo_id: number): Promise<StoredWorkOrder | undefined> {
    const copy = await this.storage.get<StoredWorkOrder>(KEY + wo_id);
    return copy && this.isOfThisServer(copy) ? copy : undefined;
  }

  async all(): Promise<StoredWorkOrder[]> {
    const keys = (await this.storage.keys()).filter((key) => key.startsWith(KEY));
    const copies = await Promise.all(keys.map((key) => this.storage.get<Partial<StoredWorkOrder>>(key)));
    return copies.filter((copy): copy is StoredWorkOrder => !!copy?.wo && this.isOfThisServer(copy));
  }

  async keep(wo_id: number, bundle: WorkOrderBundle, expires = Date.now() + LIFETIME): Promise<void> {
    const copy: StoredWorkOrder = { ...bundle, expires, server: this.serviceURL.purl };
    await this.storage.set(KEY + wo_id, copy);
    if (!this.has(wo_id)) this.dataService.wo_downloaded.push(wo_id);
  }

  /** Other servers have other work orders under the same numbers. */
  private isOfThisServer({ server }: Partial<StoredWorkOrder>): boolean {
    return !server || server === this.serviceURL.purl;
  }
}
