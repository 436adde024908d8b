import { inject } from '@angular/core';
import { EamServer, Items, QueryValue } from '../../providers/server/eam-server';
import { PagedList, PagedListOptions } from './paged-list';

/** The query for one page, counted from 1, and the search text. */
export type ListQuery = (page: number, text: string) => Record<string, QueryValue> | undefined;

export type ServerListOptions<Row> = Omit<PagedListOptions<Row>, 'load'>;

/** A list as the server gives it under a path, asked for anew each time. Made as a screen's field. */
export function serverList<Row>(
  path: string,
  query: ListQuery = (p, q) => ({ p, q }),
  options: ServerListOptions<Row> = {},
): PagedList<Row> {
  const server = inject(EamServer);
  const load = async (page: number, text: string) =>
    (await server.get<Items<Row>>(path, { query: query(page, text), timeout: 10_000 })).data.items;
  return new PagedList<Row>({ load, ...options });
}
