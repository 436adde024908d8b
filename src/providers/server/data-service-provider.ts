import { inject, Injectable } from '@angular/core';
import { AuthProvider } from '../session/auth-provider';
import { DeviceStorage } from '../device-storage';
import { API, EamServer, MOBILE, QueryValue } from './eam-server';
import { ResponseCache } from './response-cache';
import { ServiceUrlProvider } from './service-url-provider';

type Filters = Record<string, QueryValue>;

/** What tells of a work order's copy whether it still counts. */
interface WorkOrderCopy {
  expires?: number;
  server?: string;
  user_id?: number;
  wo?: { wo_id: number | string };
}

const DAY = 86_400;

/** How long the replies of each list live, in seconds. */
const LIFETIMES = {
  searchRegister: 7 * DAY,
  searchSpareParts: DAY,
  searchWorkOrders: 30,
  searchHistoryWorkOrders: 60,
  loadStructure: 7 * DAY,
  searchEmployees: 7 * DAY,
  lazyStructure: 7 * DAY,
};

type CacheGroup = keyof typeof LIFETIMES;

/** The lists that users open again and again, by way of the response cache. */
@Injectable({ providedIn: 'root' })
export class DataServiceProvider {
  private readonly server = inject(EamServer);
  private readonly urlService = inject(ServiceUrlProvider);
  private readonly auth = inject(AuthProvider);
  private readonly cache = inject(ResponseCache);
  private readonly storage = inject(DeviceStorage);

  /** Of the work orders whose copies for work without network are on the device, also those of other users. */
  private readonly copies: WorkOrderCopy[] = [];

  /** The server and the user whose replies the cache holds. */
  private owner?: string;

  constructor() {
    void this.findDownloadedWorkOrders();
  }

  /** The ids of the work orders that the user can open without network. */
  get wo_downloaded(): (number | string)[] {
    return this.copies.filter((copy) => this.isOwnCopy(copy)).map(({ wo }) => wo!.wo_id);
  }

  addCopy({ server, user_id, wo }: WorkOrderCopy): void {
    this.copies.push({ server, user_id, wo: wo && { wo_id: wo.wo_id } });
  }

  /** Empties a list's cache, so that the next call asks the server. */
  clearGroup(group: CacheGroup): Promise<void> {
    return this.cache.clearGroup(group);
  }

  browseRegisters<Reply>(page: number, filters: Filters): Promise<Reply> {
    return this.browse('searchRegister', `${MOBILE}/assets/register`, { p: page, ...filters });
  }

  browseSpareParts<Reply>(page: number, filters: Filters): Promise<Reply> {
    return this.browse('searchSpareParts', `${MOBILE}/stock/spare_parts`, { p: page, ...filters });
  }

  browseWorkOrders<Reply>(page: number, filters: Filters): Promise<Reply> {
    return this.browse('searchWorkOrders', `${MOBILE}/maintenance/work_orders`, { p: page, ...filters });
  }

  browseHistoryWorkOrders<Reply>(page: number, filters: Filters): Promise<Reply> {
    return this.browse('searchHistoryWorkOrders', `${MOBILE}/maintenance/history`, { p: page, ...filters });
  }

  loadStructure<Reply>(filters: Filters): Promise<Reply> {
    return this.browse('loadStructure', `${API}/assets/structures/location`, filters);
  }

  /** The path differs by caller: all employees, or those of an asset. */
  browseEmployees<Reply>(path: string, page: number, filters: Filters): Promise<Reply> {
    return this.browse('searchEmployees', path, { p: page, ...filters });
  }

  browseStructure<Reply>(id: number | string, level: number, q: string): Promise<Reply> {
    return this.browse('lazyStructure', `${API}/assets/structure_lazy/${id}`, { from_level: level, q });
  }

  /** Another server has other work orders under the same numbers, and another user may not see them all. */
  isOwnCopy({ server = this.urlService.purl, user_id }: Pick<WorkOrderCopy, 'server' | 'user_id'>): boolean {
    return server === this.urlService.purl && (user_id ?? this.userId) === this.userId;
  }

  private get userId(): number {
    return this.auth.preferences.user.user_id;
  }

  private browse<Reply>(group: CacheGroup, path: string, query: Filters): Promise<Reply> {
    const owner = `${this.urlService.purl} ${this.userId} `;
    if (owner !== this.owner) void this.cache.keepOnly(owner);
    this.owner = owner;
    const key = `${owner}${path} ${JSON.stringify(query)}`;
    return this.cache.get(key, group, LIFETIMES[group], () => this.server.get(path, { query, timeout: 10_000 }));
  }

  /** Copies whose time has run out go; those without one were changed here and stay until they are sent. */
  private async findDownloadedWorkOrders(): Promise<void> {
    const keys = (await this.storage.keys()).filter((key) => key.startsWith('wo_'));
    for (const key of keys) {
      const copy = await this.storage.get<WorkOrderCopy>(key);
      if (copy?.expires && copy.expires < Date.now()) await this.storage.remove(key);
      else if (copy?.wo) this.addCopy(copy);
    }
  }
}
