import type { PagedList } from '../../components/paged-list/paged-list';
import { serverList } from '../../components/paged-list/server-list';
import { API, QueryValue } from '../../providers/server/eam-server';

/** A list of the plant's risk records, asked for anew each time. Made as a screen's field. */
export function riskList<Row>(resource: string, filter: () => Record<string, QueryValue> = () => ({})): PagedList<Row> {
  return serverList<Row>(`${API}/risks/${resource}`, (p, q) => ({ p, q, ...filter() }), {
    offlineWhen: 'network',
    lostOnRefresh: 'card',
    lostOnNextPage: 'card',
  });
}
