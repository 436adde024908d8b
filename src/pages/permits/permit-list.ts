import { inject } from '@angular/core';
import { newerServersOnly } from '../../components/paged-list/newer-servers-only';
import { PagedList, PagedListOptions } from '../../components/paged-list/paged-list';
import { EamServer, Items, RequestOptions } from '../../providers/server/eam-server';

/** A list of permits, which older servers don't have. Made as a screen's field. */
export function permitList<Row>(
  screen: object,
  path: string,
  query: (page: number, text: string) => RequestOptions['query'],
  options: Omit<PagedListOptions<Row>, 'load'> = {},
): PagedList<Row> {
  const server = inject(EamServer);
  const whereKnown = newerServersOnly(screen);
  const list: PagedList<Row> = new PagedList<Row>({
    load: (page, text) =>
      whereKnown(!list.rows.length, async () => {
        return (await server.get<Items<Row>>(path, { query: query(page, text), timeout: 10_000 })).data.items;
      }),
    ...options,
  });
  return list;
}
