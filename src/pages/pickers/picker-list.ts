import type { PagedList } from '../../components/paged-list/paged-list';
import { ListQuery, serverList, ServerListOptions } from '../../components/paged-list/server-list';

/** The rows of a picker: without network an alert says so. */
export function pickerList<Row>(path: string, query: ListQuery, options: ServerListOptions<Row> = {}): PagedList<Row> {
  return serverList<Row>(path, query, {
    ...{ offlineWhen: 'network', lostOnRefresh: 'alert', lostOnNextPage: 'alert' },
    ...options,
  });
}
