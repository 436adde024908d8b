import { found, M, need, page, refuse, type Area } from '../core/api';
import { sample, type World } from '../plant/world';
import { findOrder } from '../work-orders/access';
import { levelsOf, move } from './data';
import {
  documentRoutes,
  FINAL,
  named,
  quantityOf,
  type DocumentLine,
  type KindOfDocument,
  type StockDocument,
} from './documents';
import { issues } from './issues';

const CANCELLED = 9;

const issueOf = (world: World, { values }: StockDocument) =>
  issues(world).find(({ id }) => id === Number(values['issue_id']));
const person = ({ people }: World, id: unknown) => people.find((known) => known.id === Number(id));
const orderOf = (world: World, { values }: StockDocument) =>
  Number(values['issue_destination']) === 0 ? findOrder(world, values['wo_id']) : undefined;

const returns = sample((world): StockDocument[] => {
  const [jonas, storekeeper] = [world.people[0]!, world.people[1]!];
  const made = (id: number, status: number, hours: number, issue_id: number, quantity: number) => ({
    ...{ id, code: `RT-${id}`, status, creator: storekeeper, signature: '' },
    submit_to: status === 5 ? storekeeper.id : null,
    values: {
      ...{ issue_id, employee_id: jonas.id, return_time: world.time(hours) },
      return_description: quantity ? 'Not needed after all' : '',
    },
    lines: issues(world)
      .find((issue) => issue.id === issue_id)!
      .lines.slice(0, quantity ? 1 : 0)
      .map(({ id: issue_details_id, part }) => ({
        id: id * 10,
        part,
        values: { return_qty: quantity, issue_details_id },
      })),
  });
  return [
    made(7201, 6, -24 * 16, 7101, 1),
    made(7202, 5, -24, 7105, 1),
    made(7203, 0, -2, 7107, 0),
    made(7204, 9, -24 * 4, 7108, 1),
    ...Array.from({ length: 10 }, (_, at) => made(7205 + at, 6, -24 * (18 + at), 7106 + at, 1)),
  ];
});

/** What hasn't come back of an issue's line, nor is about to. */
function returnable(world: World, line: DocumentLine, except?: DocumentLine): number {
  const returned = returns(world)
    .filter(({ status }) => status !== CANCELLED)
    .flatMap(({ lines }) => lines)
    .filter(({ id, values }) => Number(values['issue_details_id']) === line.id && id !== except?.id);
  return returned.reduce((left, other) => left - quantityOf(kind, other), Number(line.values['issue_qty']));
}

function issuedLine(world: World, document: StockDocument, { values, part }: DocumentLine): DocumentLine {
  const line = issueOf(world, document)?.lines.find(({ id }) => id === Number(values['issue_details_id']));
  if (line?.part !== part) throw refuse(409, `${part.code} isn't of this issue.`);
  return line;
}

const kind: KindOfDocument = {
  kind: 'return',
  right: 18,
  workflow: 13,
  documents: returns,
  header: ['issue_id', 'employee_id', 'return_time', 'return_description'],
  line: ['return_qty', 'issue_details_id'],
  quantity: 'return_qty',
  row: (world, { values }) => ({
    ...named('employee', person(world, values['employee_id'])),
    issue_id: values['issue_id'],
  }),
  names: (world, document) => {
    const issue = found(issueOf(world, document));
    const receiver = person(world, issue.values['employee_id']);
    return {
      ...{ issue_code: issue.code, issue_employee: `${receiver?.code} ${receiver?.name}` },
      ...named('employee', person(world, document.values['employee_id'])),
      ...{ wo_id: issue.values['wo_id'], wo_name: orderOf(world, issue)?.wo_name ?? '' },
    };
  },
  lineNames: (world, document, line) => {
    const issued = issueOf(world, document)?.lines.find(({ id }) => id === Number(line.values['issue_details_id']));
    return { issue_qty: issued && returnable(world, issued, line) };
  },
  check: (world, values) => {
    const issue = issues(world).find(({ id }) => id === Number(values['issue_id']));
    if (issue?.status !== FINAL) throw refuse(400, 'Only a validated issue can be returned.');
    if (!person(world, values['employee_id'])) throw refuse(400, 'The requester is missing.');
  },
  checkLine: (world, document, line) => {
    const left = returnable(world, issuedLine(world, document, line), line);
    const quantity = quantityOf(kind, line);
    if (!(quantity > 0)) throw refuse(400, 'The quantity is missing.');
    if (quantity > left) throw refuse(409, `Only ${left} ${line.part.unit} of ${line.part.code} can still come back.`);
  },
  book: (world, document) => {
    const issue = found(issueOf(world, document));
    const from =
      Number(issue.values['issue_destination']) === 1 ? Number(issue.values['issue_to_stock_id']) : undefined;
    for (const line of document.lines) {
      issuedLine(world, document, line);
      const there = levelsOf(world, line.part).find(({ stock_id }) => stock_id === from)?.quantity ?? 0;
      if (from && quantityOf(kind, line) > there) throw refuse(409, `Only ${there} ${line.part.unit} are left there.`);
    }
    for (const line of document.lines) {
      const quantity = quantityOf(kind, line);
      if (from) move(world, line.part, from, -quantity);
      move(world, line.part, Number(issue.values['issue_location_id']), quantity);
      const planned = orderOf(world, issue)?.spareParts.find(({ sp_id }) => sp_id === line.part.id);
      if (planned) planned.issued_qty = Math.max((planned.issued_qty ?? 0) - quantity, 0);
    }
  },
  moved: (line) => quantityOf(kind, line),
};

export const stockReturns: Area = (api) => {
  documentRoutes(api, kind);

  api.get(`${M}/stock/issues/:id/details`, ({ world, user, params, query }) => {
    need(user, kind.right);
    const { lines } = found(issues(world).find(({ id }) => String(id) === params['id']));
    const rows = lines.map((line) => ({
      ...{ id: line.id, issue_details_id: line.id, code: line.part.code, name: line.part.name },
      ...{ specification: line.part.specification, storage_bin: line.part.bin, unit: line.part.unit },
      ...{ issue_qty: Number(line.values['issue_qty']), can_be_return: returnable(world, line) },
    }));
    return { items: page(rows, query, ['code', 'name', 'specification']) };
  });
};
