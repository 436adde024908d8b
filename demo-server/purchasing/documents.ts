import { basicRecords } from '../basic-data/data';
import { found, M, need, needWorkflow, page, refuse, type Api, type Call } from '../core/api';
import type { Person } from '../plant/people';
import { partNames, type SparePart } from '../plant/spare-parts';
import type { World } from '../plant/world';
import type { Values } from '../stock/documents';

interface PurchaseLine {
  id: number;
  part: SparePart;
  /** What is sent with the line, by the server's names. */
  values: Values;
}

/** A requisition or a purchase order as it is kept. */
export interface PurchaseDocument {
  id: number;
  status: number;
  creator: Person;
  created: string;
  values: Values;
  lines: PurchaseLine[];
  submit_to: number | null;
}

/** What a kind of purchase document has of its own; the members of its records begin with its name. */
export interface KindOfPurchase<Document extends PurchaseDocument> {
  kind: 'requisition' | 'order';
  right: number;
  /** Whose holders validate. */
  workflow: number;
  documents: (world: World) => Document[];
  /** The members that a header and a line are written with. */
  header: string[];
  line: string[];
  row: (world: World, document: Document) => object;
  /** The header's other members, and what comes beside it. */
  item: (world: World, document: Document) => object;
  more?: (call: Call<unknown>, document: Document) => object;
  lineNames: (world: World, document: Document, line: PurchaseLine) => object;
  /** Refuses a header that can't be. */
  check: (world: World, values: Values) => void;
}

export const FINAL = 6;
export const shown = (record: { code: string; name: string } | undefined): string =>
  record ? `${record.code} ${record.name}` : '';

export const fieldsOf = (module: string): string[] =>
  basicRecords.freefields.filter((field) => field.module === module).map(({ name }) => name);

export const taken = (body: Values, members: string[]): Values =>
  Object.fromEntries(members.map((member) => [member, body[member] ?? '']));

/** The header's members as they are sent. */
export function writtenHeader(
  { header, check }: Pick<KindOfPurchase<PurchaseDocument>, 'header' | 'check'>,
  { world, body }: Call<Values>,
): Values {
  const values = taken(body, header);
  check(world, values);
  return values;
}

export function findDocument<Document extends PurchaseDocument>(
  { documents, right }: KindOfPurchase<Document>,
  { world, user, params }: Call<unknown>,
): Document {
  need(user, right);
  return found(documents(world).find(({ id }) => id === Number(params['id'])));
}

export function refuseFinal({ id, status }: PurchaseDocument): void {
  if (status >= FINAL) throw refuse(409, `${id} has been decided meanwhile.`);
}

/** Asks somebody who may to judge the document. */
export function submit(
  call: Call<unknown>,
  kind: Pick<KindOfPurchase<PurchaseDocument>, 'kind' | 'workflow'>,
  document: PurchaseDocument,
  to: unknown,
) {
  refuseFinal(document);
  if (!document.lines.length) throw refuse(409, 'There are no lines yet.');
  const validator = found(call.world.people.find(({ id }) => id === Number(to)));
  needWorkflow(validator, kind.workflow);
  Object.assign(document, { status: 5, submit_to: validator.id });
  const alert = `${kind.kind === 'order' ? 'Purchase order' : 'Requisition'} ${document.id} waits for your validation`;
  call.push(validator, { type: kind.kind, id: document.id, alert });
}

/** The resources that both kinds have alike. */
export function purchaseRoutes<Document extends PurchaseDocument>(api: Api, kind: KindOfPurchase<Document>): void {
  const { kind: name, right, workflow, documents } = kind;
  const path = `${M}/purchase/${name}s`;

  const open = (call: Call<unknown>) => {
    const document = findDocument(kind, call);
    refuseFinal(document);
    return document;
  };

  api.get(path, ({ world, user, query }) => {
    need(user, right);
    const { status = '', wo_id = '' } = query;
    const rows = documents(world)
      .filter((document) => status === '' || document.status === Number(status))
      .filter(({ values }) => wo_id === '' || values[`${name}_wo_id`] === Number(wo_id))
      .sort((a, b) => b.created.localeCompare(a.created) || b.id - a.id)
      .map((document) => ({
        id: document.id,
        status: document.status,
        time: document.created,
        ...kind.row(world, document),
      }));
    return { items: page(rows as Record<string, unknown>[], query, Object.keys(rows[0] ?? {})) };
  });

  api.get(`${path}/:id`, (call) => {
    const document = findDocument(kind, call);
    const { id, status, creator, created, values, submit_to } = document;
    return {
      item: {
        [`${name}_id`]: id,
        [`${name}_status`]: status,
        [`${name}_creator`]: shown(creator),
        [`${name}_creation_time`]: created,
        ...values,
        submit_to,
        ...kind.item(call.world, document),
      },
      details: document.lines.map((line) => ({
        [`${name}_details_id`]: line.id,
        ...partNames(line.part),
        ...line.values,
        ...kind.lineNames(call.world, document, line),
      })),
      ...kind.more?.(call, document),
    };
  });

  const written = ({ world, body }: Call<Values>, id: number): PurchaseLine => {
    const part = found(world.spareParts.find(({ code }) => code === body['sp_code']));
    if (body[`${name}_qty`] == null || body[`${name}_qty`] === '') throw refuse(400, 'The quantity is missing.');
    return { id, part, values: taken(body, kind.line) };
  };
  const lineOf = ({ lines }: Document, id: string | undefined) => found(lines.find((line) => line.id === Number(id)));

  api.post<Values>(`${path}/:id/details`, (call) => {
    const { lines } = open(call);
    const line = written(call, call.world.newId());
    lines.push(line);
    return { id: line.id };
  });
  api.put<Values>(`${path}/:id/details/:line`, (call) => {
    const line = lineOf(open(call), call.params['line']);
    Object.assign(line, written(call, line.id));
    return { id: line.id };
  });
  api.delete(`${path}/:id/details/:line`, (call) => {
    const document = open(call);
    const line = lineOf(document, call.params['line']);
    document.lines = document.lines.filter((other) => other !== line);
    return { rowCount: 1 };
  });

  api.patch(`${path}/:id`, (call) => {
    needWorkflow(call.user, workflow);
    const document = open(call);
    if (!document.lines.length) throw refuse(409, 'There are no lines yet.');
    document.status = FINAL;
  });
}
