import { inject } from '@angular/core';
import { Data, EamServer, Items } from '../../providers/server/eam-server';
import { LOOKUP, SentOnce } from '../../providers/server/sent-once';
import { sameContent } from '../../providers/same-content';

/** How many rows the server gives at a time, how many pages are asked for side by side, and at most. */
const [PAGE, AT_ONCE, MOST] = [15, 5, 50];

interface Row {
  /** Projects and articles are listed without an id: then it is the code. Error messages have no code. */
  id: number | string;
  code: string;
  name: string;
}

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

async function list<Item extends object>(
  server: EamServer,
  { list: path, query, name }: NewRecordOptions<Item>,
  sent: Partial<Item>,
): Promise<Row[]> {
  // Many may bear the name, but only one the code.
  const code = (sent as Record<string, unknown>)[name.replace(/_name$/, '_code')];
  const q = String(code || sent[name]);
  const load = async (p: number) => {
    const { items } = (await server.get<Items<Row>>(path, { query: { p, q, ...query }, ...LOOKUP })).data;
    return items.map((row) => ({ ...row, id: row.id ?? row.code }));
  };
  const rows = await load(1);
  // Of common names several pages come at a time.
  for (let page = 2, isFull = rows.length >= PAGE; isFull && page < MOST; page += AT_ONCE) {
    const pages = await Promise.all(Array.from({ length: AT_ONCE }, (_, at) => load(page + at)));
    rows.push(...pages.flat());
    isFull = pages.every(({ length }) => length >= PAGE);
  }
  return rows;
}

async function find<Item extends object>(
  server: EamServer,
  { record, name, given = [] }: NewRecordOptions<Item>,
  sent: Partial<Item>,
  added: Row[],
): Promise<Partial<Item> | undefined> {
  const entries = Object.entries(sent).filter(([member, value]) => value || !(given as string[]).includes(member));
  for (const row of added.filter((item) => item.name === sent[name])) {
    const { item } = (await server.get<Data<{ item: Item }>>(record(row), LOOKUP)).data;
    if (sameContent(Object.fromEntries(entries), item)) return item;
  }
  return undefined;
}
