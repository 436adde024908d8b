import { inject, Injectable } from '@angular/core';
import { AuthProvider } from '../session/auth-provider';
import { DataServiceProvider } from '../server/data-service-provider';
import { DeviceStorage } from '../device-storage';
import { sameValue } from '../same-value';
import { ServiceUrlProvider } from '../server/service-url-provider';
import type { Id, Waiting } from './entries';
import { layEntry, ReadAt, WorkOrderRecords } from './lay-entry';

const LIFETIME = 12 * 3_600_000;
const KEY = 'wo_';
/** More than leaves the outbox at a time. */
const BATCH = 200;

export type StoredCopy<Records extends WorkOrderRecords> = Records &
  ReadAt & {
    /** When the copy may go, in milliseconds. A copy without it stays. */
    expires?: number;
    /** Where it comes from, and who may read it. */
    server?: string;
    user_id?: number;
    /** The entries that were laid in last: the app may have ended before they left the outbox. */
    laid?: string[];
  };

/**
 * The work orders that the device keeps for work without network, as the server has them: what waits is laid over them
 * when they are shown.
 */
@Injectable({ providedIn: 'root' })
export class WorkOrderCopies {
  private readonly storage = inject(DeviceStorage);
  private readonly serviceURL = inject(ServiceUrlProvider);
  private readonly dataService = inject(DataServiceProvider);
  private readonly auth = inject(AuthProvider);

  get any(): boolean {
    return this.dataService.wo_downloaded.length > 0;
  }

  has(wo_id: Id): boolean {
    return this.dataService.wo_downloaded.some((id) => sameValue(id, wo_id));
  }

  async get<Records extends WorkOrderRecords>(wo_id: number): Promise<StoredCopy<Records> | undefined> {
    const copy = await this.storage.get<StoredCopy<Records>>(KEY + wo_id);
    return copy && this.dataService.isOwnCopy(copy) ? copy : undefined;
  }

  async all<Records extends WorkOrderRecords>(): Promise<StoredCopy<Records>[]> {
    const copies = await Promise.all(this.dataService.wo_downloaded.map((id) => this.get<Records>(Number(id))));
    return copies.filter((copy) => copy !== undefined);
  }

  /** What another tab has brought up to date since the records were read stays. */
  async keep(wo_id: number, records: StoredCopy<WorkOrderRecords>, expires = Date.now() + LIFETIME): Promise<void> {
    const { user_id } = this.auth.preferences.user;
    const { current = Date.now() } = records;
    const copy: StoredCopy<WorkOrderRecords> = { ...records, current, expires, server: this.serviceURL.purl, user_id };
    await this.storage.update<StoredCopy<WorkOrderRecords> | undefined>(KEY + wo_id, (kept) =>
      kept && this.dataService.isOwnCopy(kept) && (kept.current ?? 0) > current ? kept : copy,
    );
    if (!this.has(wo_id)) this.dataService.addCopy(copy);
  }

  /** The server has taken these entries, of whatever work orders. The copies may be a colleague's, who shares the device. */
  async lay(entries: readonly Waiting[], reply: unknown): Promise<void> {
    for (const wo_id of new Set(entries.map(({ queued }) => queued.wo_id))) {
      const kept = wo_id !== undefined && (await this.storage.get<StoredCopy<WorkOrderRecords>>(KEY + wo_id));
      if (!kept || (kept.server ?? this.serviceURL.purl) !== this.serviceURL.purl) continue;
      const own = entries.filter(({ queued }) => queued.wo_id === wo_id);
      const change = (copy?: StoredCopy<WorkOrderRecords>) => {
        for (const entry of own) if (copy && !copy.laid?.includes(entry.queued.id)) layEntry(copy, entry, reply);
        const laid = [...(copy?.laid ?? []), ...own.map(({ queued }) => queued.id)].slice(-BATCH);
        return copy && { ...copy, laid, current: Date.now() };
      };
      // A copy that is out of date is no reason to send anything again.
      await this.storage
        .update<StoredCopy<WorkOrderRecords> | undefined>(KEY + wo_id, change)
        .catch((error: unknown) => console.debug(wo_id, error));
    }
  }
}
