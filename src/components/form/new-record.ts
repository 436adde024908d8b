import { inject } from '@angular/core';
import { Data, EamServer, Items } from '../../providers/server/eam-server';
import { LOOKUP, SentOnce } from '../../providers/server/sent-once';
import { sameContent } from '../../providers/same-content';

interface Row {
  /** Error messages have no code. */
  id: number;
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
): SentOnce<Partial<Item>, Partial<Item>> {
  const server = inject(EamServer);
  return new SentOnce((sent) => find(server, options, sent));
}

async function find<Item extends object>(
  server: EamServer,
  { list, query, record, name: nameMember, given = [] }: NewRecordOptions<Item>,
  sent: Partial<Item>,
): Promise<Partial<Item> | undefined> {
  const name = sent[nameMember];
  const entries = Object.entries(sent).filter(([member, value]) => value || !(given as string[]).includes(member));
  const { data } = await server.get<Items<Row>>(list, { query: { p: 1, q: String(name), ...query }, ...LOOKUP });
  for (const row of data.items.filter((item) => item.name === name)) {
    const { item } = (await server.get<Data<{ item: Item }>>(record(row), LOOKUP)).data;
    if (sameContent(Object.fromEntries(entries), item)) return item;
  }
  return undefined;
}
