import { inject } from '@angular/core';
import { Data, EamServer, Items } from '../../providers/server/eam-server';
import { LOOKUP, SentOnce } from '../../providers/server/sent-once';
import { sameContent } from '../../providers/same-content';

/** How many rows the server gives at a time, how many pages are asked for side by side, and the last one. */
const [PAGE, AT_ONCE, LAST] = [15, 5, 200];

interface Row {
  /** Projects and articles are listed without an id: then it is the code. Error messages have no code. */
  id: number | string;
  code: string;
  name: string;
  /** One of many, of which nothing is known but that it is there. */
  isCounted?: true;
}

type LoadPage = (page: number) => Promise<Row[]>;

export interface NewRecordOptions<Item> {
  /** The path of the register, which finds its records by their names, and what else it must be asked with. */
  list: string;
  query?: Record<string, string | number | boolean>;
  record: (row: Row) => string;
  name: keyof Item & string;
  /** What the server sets where the form has left it empty, such as the code. */
  given?: (keyof Item & string)[];
}

/** For adding to a register, which may make the same record twice. Made as a form's field. */
export function newRecord<Item extends object>(
  options: NewRecordOptions<Item>,
): SentOnce<Partial<Item>, Row, Partial<Item>> {
  const server = inject(EamServer);
  return new SentOnce(
    'id',
    (sent) => list(server, options, sent),
    (added, sent) => find(server, options, sent, added),
  );
}

/**
 * The records that may be the one. Of a name that very many bear only the first ones are read and the others counted: one
 * more is a new one, too.
 */
async function list<Item extends object>(
  server: EamServer,
  options: NewRecordOptions<Item>,
  sent: Partial<Item>,
): Promise<Row[]> {
  const load = pagesOf(server, options, sent);
  const rows = await load(1);
  if (rows.length < PAGE) return rows;
  rows.push(...(await loadFrom(load, 2)));
  if (rows.length < (1 + AT_ONCE) * PAGE) return rows;
  const counted = (await countRows(load, 1 + AT_ONCE)) - rows.length;
  const others = Array.from({ length: counted }, (_, at): Row => ({
    id: `#${at}`,
    code: '',
    name: '',
    isCounted: true,
  }));
  return [...rows, ...others];
}

function pagesOf<Item extends object>(
  server: EamServer,
  { list: path, query, name }: NewRecordOptions<Item>,
  sent: Partial<Item>,
): LoadPage {
  // Many may bear the name, but only one the code.
  const code = (sent as Record<string, unknown>)[name.replace(/_name$/, '_code')];
  const q = String(code || sent[name]);
  return async (p) => {
    const { items } = (await server.get<Items<Row>>(path, { query: { p, q, ...query }, ...LOOKUP })).data;
    return items.map((row) => ({ ...row, id: row.id ?? row.code }));
  };
}

async function loadFrom(load: LoadPage, page: number): Promise<Row[]> {
  return (await Promise.all(Array.from({ length: AT_ONCE }, (_, at) => load(page + at)))).flat();
}

/** Looks for the last page between a full one and the end: each time a few pages narrow it down. */
async function countRows(load: LoadPage, full: number): Promise<number> {
  let end = LAST + 1;
  while (end - full > 1) {
    const step = Math.ceil((end - full) / (AT_ONCE + 1));
    const pages = Array.from({ length: AT_ONCE }, (_, at) => full + (at + 1) * step).filter((page) => page < end);
    const lengths = await Promise.all(pages.map(async (page) => (await load(page)).length));
    for (const [at, length] of lengths.entries()) {
      if (length >= PAGE) full = pages[at];
      else if (length) return (pages[at] - 1) * PAGE + length;
      else {
        end = pages[at];
        break;
      }
    }
  }
  return full * PAGE;
}

async function find<Item extends object>(
  server: EamServer,
  options: NewRecordOptions<Item>,
  sent: Partial<Item>,
  added: Row[],
): Promise<Partial<Item> | undefined> {
  const { record, name, given = [] } = options;
  const entries = Object.entries(sent).filter(([member, value]) => value || !(given as string[]).includes(member));
  const isNamed = (row: Row) => row.name === sent[name];
  const findAmong = async (rows: Row[]) => {
    for (const row of rows) {
      const { item } = (await server.get<Data<{ item: Item }>>(record(row), LOOKUP)).data;
      if (sameContent(Object.fromEntries(entries), item)) return item;
    }
    return undefined;
  };
  const found = await findAmong(added.filter(isNamed));
  const counted = added.filter(({ isCounted }) => isCounted).length;
  if (found || !counted) return found;
  const others = await loadRest(pagesOf(server, options, sent));
  return findAmong(others.filter(isNamed).sort(newestFirst).slice(0, counted));
}

/** All that `list` only counts. */
async function loadRest(load: LoadPage): Promise<Row[]> {
  const rows: Row[] = [];
  for (let page = 2 + AT_ONCE, isFull = true; isFull && page <= LAST; page += AT_ONCE) {
    const more = await loadFrom(load, page);
    rows.push(...more);
    isFull = more.length >= AT_ONCE * PAGE;
  }
  return rows;
}

function newestFirst(one: Row, other: Row): number {
  return String(other.id).localeCompare(String(one.id), undefined, { numeric: true });
}
