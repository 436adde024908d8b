import { inject } from '@angular/core';
import { PagedList, PagedListOptions } from '../../components/paged-list/paged-list';
import { EamServer, Items, RequestOptions } from '../../providers/server/eam-server';

/** The rows of a picker that asks the server each time. Made as a screen's field. */
export function serverList<Row>(
  path: string,
  query: (page: number, text: string) => RequestOptions['query'],
  options: Omit<PagedListOptions<Row>, 'load'> = {},
): PagedList<Row> {
  const server = inject(EamServer);
  return new PagedList<Row>({
    load: async (page, text) => {
      const { data } = await server.get<Items<Row>>(path, { query: query(page, text), timeout: 10_000 });
      return data.items;
    },
    offlineWhen: 'network',
    lostOnRefresh: 'alert',
    lostOnNextPage: 'alert',
    ...options,
  });
}
