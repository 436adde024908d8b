import { inject } from '@angular/core';
import { PagedList, PagedListOptions } from '../../components/paged-list/paged-list';
import { EamServer, Items, RequestOptions } from '../../providers/eam-server';
import { Navigation } from '../../providers/navigation/navigation';
import { refusedWith, RequestFailure } from '../../providers/request-failure';

/**
 * A list that older servers don't have: they refuse it with 400. Then the screen closes, and the user reads that the
 * function isn't there. Made as a screen's field.
 */
export function permitList<Row>(
  screen: object,
  path: string,
  query: (page: number, text: string) => RequestOptions['query'],
  options: Omit<PagedListOptions<Row>, 'load'> = {},
): PagedList<Row> {
  const server = inject(EamServer);
  const navigation = inject(Navigation);
  const list: PagedList<Row> = new PagedList<Row>({
    load: async (page, text) => {
      try {
        return (await server.get<Items<Row>>(path, { query: query(page, text), timeout: 10_000 })).data.items;
      } catch (failure) {
        if (list.rows.length || !refusedWith(failure, 400)) throw failure;
        await navigation.closePage(screen);
        const { message } = failure as RequestFailure;
        throw new RequestFailure({ status: 200, body: { error: { code: 405, message } } });
      }
    },
    ...options,
  });
  return list;
}
