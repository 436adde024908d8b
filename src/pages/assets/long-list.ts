import type { PagedList } from '../../components/paged-list/paged-list';
import { pickerList } from '../pickers/picker-list';

/** The rows of a list that comes 50 at a time and gives way to the offline card. Made as a screen's field. */
export function longList<Row>(path: string): PagedList<Row> {
  return pickerList<Row>(path, (p, q) => ({ p, q }), { pageSize: 50, lostOnRefresh: 'card', lostOnNextPage: 'card' });
}
