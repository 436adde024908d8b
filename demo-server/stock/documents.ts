import type { Api, Call } from '../core/api';
import { A, found, M, need, needWorkflow, page, refuse, Whole } from '../core/api';
import { clock } from '../core/clock';
import { basicRecords } from '../basic-data/data';
import type { Person } from '../plant/people';
import { partNames, type SparePart } from '../plant/spare-parts';
import type { World } from '../plant/world';

export type Value = string | number | null;
export type Values = Record<string, Value>;

export interface DocumentLine {
  id: number;
  part: SparePart;
  /** What is sent with the line, by the server's names. */
  values: Values;
}

/** A stock document as it is kept: what its header's form sends, its lines, and how far it is. */
export interface StockDocument {
  id: number;
  code: string;
  status: number;
  creator: Person;
  values: Values;
  lines: DocumentLine[];
  submit_to: number | null;
  signature: string;
}

/** What a kind of stock document has of its own; the members of its records begin with its name. */
export interface KindOfDocument {
  kind: 'receipt' | 'return' | 'issue' | 'adjustment';
  /** Whoever may use its list may write it. */
  right: number;
  /** Whose holders validate. */
  workflow: number;
  documents: (world: World) => StockDocument[];
  /** The members that a header and a line are written with. */
  header: string[];
  line: string[];
  /** The member of a line that counts the parts. */
  quantity: string;
  /** The list's row beside id, status and time. */
  row: (world: World, document: StockDocument) => object;
  /** What narrows the list beside the status. */
  isAsked?: (document: StockDocument, query: Record<string, string>) => boolean;
  /** The codes and names for the ids in a header. */
  names: (world: World, document: StockDocument) => object;
  /** The other members of a line beside those of its part. */
  lineNames?: (world: World, document: StockDocument, line: DocumentLine) => object;
  /** Refuses a header or a line that can't be. */
  check: (world: World, values: Values) => void;
  checkLine?: (world: World, document: StockDocument, line: DocumentLine) => void;
  /** The quantities into which a new line is split; a stock may keep a part in several places. */
  split?: (world: World, document: StockDocument, line: DocumentLine) => number[];
  /** Its lines are a resource of their own; a document of many gives only their number. */
  listed?: boolean;
  /** It is submitted by a resource of its own. */
  ownSubmission?: boolean;
  /** Moves the parts when the document is validated; refuses first, so that nothing is moved by half. */
  book: (world: World, document: StockDocument) => void;
  /** The quantity of a line by which the stock grows or shrinks. */
  moved: (line: DocumentLine) => number;
}

export const FINAL = 6;
const LINE_ORDERS: Record<string, [member: string, direction: 1 | -1]> = {
  sort_1: ['sp_code', 1],
  sort_2: ['sp_storage_bin', 1],
  sort_3: ['sp_storage_bin', -1],
};
const { compare } = new Intl.Collator('en');
const kinds: KindOfDocument[] = [];

export function place(world: World, id: Value | undefined) {
  return world.stocks.find((stock) => stock.id === Number(id));
}

/** "location" gives location_code and location_name. */
export function named(name: string, record: { code: string; name: string } | undefined): object {
  return { [`${name}_code`]: record?.code ?? '', [`${name}_name`]: record?.name ?? '' };
}

export const quantityOf = ({ quantity }: KindOfDocument, { values }: DocumentLine): number => Number(values[quantity]);

/** The documents that moved a part or are about to, the latest first. */
export const movesOf = (world: World, part: SparePart) =>
  kinds.flatMap((kind) =>
    kind.documents(world).flatMap((document) =>
      document.lines
        .filter((line) => line.part === part)
        .map((line) => ({
          type: kind.kind.toUpperCase(),
          id: document.id,
          qty: kind.moved(line),
          status: document.status,
          transaction_time: String(document.values[`${kind.kind}_time`]),
        })),
    ),
  );

/** The document of the path, by its id or its code. */
function documentOf({ documents }: KindOfDocument, { world, params }: Call<unknown>): StockDocument {
  const { id = '', code } = params;
  return found(documents(world).find((document) => (code ? document.code === code : String(document.id) === id)));
}

/** An open one, for somebody who may write it. */
export function openDocument(kind: KindOfDocument, call: Call<unknown>): StockDocument {
  need(call.user, kind.right);
  const document = documentOf(kind, call);
  if (document.status >= FINAL) throw refuse(409, `The ${kind.kind} ${document.id} can't be changed any more.`);
  return document;
}

/** The resources that all stock documents have alike. */
export function documentRoutes(api: Api, kind: KindOfDocument): void {
  const { kind: name, right, documents } = kind;
  const path = `${M}/stock/${name}s`;
  const plain = `${A}/stock/${name}s`;
  if (!kinds.includes(kind)) kinds.push(kind);

  const prefixed = (members: object) =>
    Object.fromEntries(Object.entries(members).map(([member, value]) => [`${name}_${member}`, value]));
  const timeOf = ({ values }: StockDocument) => String(values[`${name}_time`]);
  const byId = (call: Call<unknown>) => documentOf(kind, call);

  const lineReply = (world: World, document: StockDocument, line: DocumentLine) => ({
    [`${name}_details_id`]: line.id,
    ...partNames(line.part),
    ...line.values,
    ...kind.lineNames?.(world, document, line),
  });

  const fieldsOf = (module: string) =>
    basicRecords.freefields.filter((field) => field.module === module).map((field) => field.name);
  const taken = (body: Values, members: string[], module: string): Values => {
    const values = Object.fromEntries([...members, ...fieldsOf(module)].map((member) => [member, body[member] ?? '']));
    const time = `${name}_time`;
    return time in values ? { ...values, [time]: clock(values[time]) } : values;
  };

  const writeHeader = ({ world, body }: Call<Values>) => {
    const values = taken(body, kind.header, `sp_${name}`);
    kind.check(world, values);
    return values;
  };

  const open = (call: Call<unknown>) => openDocument(kind, call);

  api.get(path, ({ world, user, query }) => {
    need(user, right);
    const { status = '' } = query;
    const rows = documents(world)
      .filter((document) => status === '' || document.status === Number(status))
      .filter((document) => kind.isAsked?.(document, query) ?? true)
      .sort((a, b) => timeOf(b).localeCompare(timeOf(a)))
      .map((document) => ({
        id: document.id,
        status: document.status,
        time: timeOf(document),
        ...kind.row(world, document),
      }));
    return { items: page(rows as Record<string, unknown>[], query, Object.keys(rows[0] ?? {})) };
  });

  api.get(`${path}/:id`, (call) => {
    const { world, user } = call;
    need(user, right);
    const document = byId(call);
    const { id, code, status, values, lines, submit_to, signature } = document;
    return {
      rowCount: 1,
      item: { ...prefixed({ id, code, status }), ...values, submit_to, ...kind.names(world, document) },
      details: kind.listed && lines.length >= 15 ? [] : lines.map((line) => lineReply(world, document, line)),
      ...(kind.listed && { detailsCount: lines.length }),
      data_URI: signature,
    };
  });

  if (kind.listed) {
    api.get(`${path}/:id/details`, (call) => {
      need(call.user, right);
      const { world, query } = call;
      const document = byId(call);
      const [member, direction] = LINE_ORDERS[query['sort'] ?? ''] ?? LINE_ORDERS['sort_1']!;
      const rows: Record<string, unknown>[] = document.lines.map((line) => lineReply(world, document, line));
      rows.sort((a, b) => direction * compare(String(a[member]), String(b[member])));
      return { items: page(rows, query, ['sp_code', 'sp_name', 'sp_storage_bin']) };
    });
  }

  /** Each request makes a document of its own: nothing tells a repeated one. */
  api.post<Values>(path, (call) => {
    const { world, user } = call;
    need(user, right);
    const values = writeHeader(call);
    const id = world.newId();
    const code = `${name.slice(0, 2).toUpperCase()}-${id}`;
    documents(world).push({ id, code, status: 0, creator: user, values, lines: [], submit_to: null, signature: '' });
    return { id, code };
  });
  api.put<Values>(`${path}/:id`, (call) => {
    need(call.user, right);
    const document = byId(call);
    if (document.status >= FINAL) return { rowCount: 0 };
    Object.assign(document.values, writeHeader(call));
    return { rowCount: 1 };
  });

  const writeLine = ({ world, body }: Call<Values>, document: StockDocument, id: number) => {
    if (body[kind.quantity] === null) throw refuse(400, 'The quantity is no number.');
    const part = found(world.spareParts.find(({ code }) => code === body['sp_code']));
    const line = { id, part, values: taken(body, kind.line, `sp_${name}_details`) };
    kind.checkLine?.(world, document, line);
    return line;
  };
  const lineOf = ({ lines }: StockDocument, id: string | undefined) =>
    found(lines.find((line) => line.id === Number(id)));

  api.post<Values>(`${path}/:id/details`, (call) => {
    const document = open(call);
    const line = writeLine(call, document, call.world.newId());
    const quantities = kind.split?.(call.world, document, line) ?? [];
    if (quantities.length < 2) {
      document.lines.push(line);
      return { rowCount: 1, id: line.id };
    }
    const lines = quantities.map((quantity) => ({
      ...{ id: call.world.newId(), part: line.part },
      values: { ...line.values, [kind.quantity]: quantity },
    }));
    document.lines.push(...lines);
    return { rowCount: lines.length, id: lines.map(({ id }) => id), [kind.quantity]: quantities };
  });
  api.put<Values>(`${path}/:id/details/:line`, (call) => {
    const document = open(call);
    const line = lineOf(document, call.params['line']);
    Object.assign(line, writeLine(call, document, line.id));
    return { id: line.id };
  });
  api.delete(`${path}/:id/details/:line`, (call) => {
    const document = open(call);
    const line = lineOf(document, call.params['line']);
    document.lines = document.lines.filter((other) => other !== line);
    return { rowCount: 1 };
  });

  const submit = (call: Call<{ submit_to: number }>) => {
    need(call.user, right);
    const document = found(documents(call.world).find(({ code }) => code === call.params['code']));
    if (document.status >= FINAL || !document.lines.length) throw refuse(409, `The ${name} can't be submitted.`);
    const person = found(call.world.people.find(({ id }) => id === Number(call.body.submit_to)));
    needWorkflow(person, kind.workflow);
    document.submit_to = person.id;
    document.status = 5;
    call.push(person, { type: name, id: document.id, alert: `${name} ${document.id} waits for your validation` });
  };
  if (!kind.ownSubmission) api.post<{ submit_to: number }>(`${plain}/:code/submit`, submit);

  api.patch<{ a?: string; data_URI?: string }>(`${path}/:id`, (call) => {
    needWorkflow(call.user, kind.workflow);
    const document = open(call);
    if (!document.lines.length) throw refuse(409, `The ${name} has no lines.`);
    kind.book(call.world, document);
    document.status = FINAL;
    document.signature = call.body.data_URI ?? '';
    return { status: FINAL };
  });

  /** By the id or by the code: the kinds differ. */
  api.get(`${A}/print/${name}/:id`, ({ world, user, params }) => {
    need(user, right);
    const asked = params['id'];
    const { id, lines } = found(documents(world).find((known) => String(known.id) === asked || known.code === asked));
    const rows = lines.map((line) => `<tr><td>${line.part.code}</td><td>${quantityOf(kind, line)}</td></tr>`);
    return new Whole({ content: `<h1>${name} ${id}</h1><table>${rows.join('')}</table>` });
  });
}
