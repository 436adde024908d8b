import { inject } from '@angular/core';
import { PagedList } from '../../components/paged-list/paged-list';
import { API, EamServer, Items, QueryValue } from '../../providers/server/eam-server';

/** A list of the plant's risk records, asked for anew each time. Made as a screen's field. */
export function riskList<Row>(resource: string, filter: () => Record<string, QueryValue> = () => ({})): PagedList<Row> {
  const server = inject(EamServer);
  return new PagedList<Row>({
    load: async (p, q) => {
      const query = { p, q, ...filter() };
      const { data } = await server.get<Items<Row>>(`${API}/risks/${resource}`, { query, timeout: 10_000 });
      return data.items;
    },
    offlineWhen: 'network',
    lostOnRefresh: 'card',
    lostOnNextPage: 'card',
  });
}
