import { A, found, M, need, needWorkflow, page, refuse, type Call, type Area } from '../core/api';
import { partNames } from '../plant/spare-parts';
import { sample, type World } from '../plant/world';
import { findOrder } from '../work-orders/access';
import { createSparePartLine } from '../work-orders/record';
import { levelIn, levelsOf, move } from './data';
import {
  documentRoutes,
  named,
  openDocument,
  place,
  quantityOf,
  type KindOfDocument,
  type StockDocument,
} from './documents';

const VALIDATORS = 12;
const PRE_APPROVERS = 24;
/** Oil is kept in drums: an issue of more takes a line for each. */
const DRUM = 200;

const person = ({ people }: World, id: unknown) => people.find((known) => known.id === Number(id));

/** What the parts are for, by the number of the destination. */
const targetOf = (world: World, { values }: StockDocument): { id: number; code: string; name: string } | undefined => {
  const id = Number(values[TARGETS[Number(values['issue_destination'])] ?? '']);
  switch (Number(values['issue_destination'])) {
    case 0: {
      const order = id ? findOrder(world, id) : undefined;
      return order && { id, code: String(id), name: order.wo_name };
    }
    case 1:
      return place(world, id);
    case 2:
      return world.suppliers.find((supplier) => supplier.id === id);
    case 3:
      return world.assets.find((asset) => asset.id === id);
    default:
      return id ? { id, code: `C-${2400 + id}`, name: '' } : undefined;
  }
};
const TARGETS = ['wo_id', 'issue_to_stock_id', 'issue_to_supplier_id', 'issue_to_asset_id', 'issue_to_contract_id'];
const NAMES = ['', 'to_stock', 'supplier', 'to_asset', 'to_contract'];

export const issues = sample((world): StockDocument[] => {
  const [jonas, storekeeper] = [world.people[0]!, world.people[1]!];
  const issue = (id: number, status: number, hours: number, target: [number, number], lines: [number, number][]) => ({
    ...{ id, code: `IS-${id}`, status, creator: storekeeper, signature: '', submit_to: null },
    values: {
      issue_location_id: 1,
      employee_id: jonas.id,
      issue_cost_center_id: null,
      issue_destination: target[0],
      ...Object.fromEntries(TARGETS.map((member, at) => [member, at === target[0] ? target[1] : null])),
      issue_time: world.time(hours),
      ...(status === 9 && {
        issue_decliner: storekeeper.name,
        issue_decline_time: world.time(hours + 1),
        issue_decline_reason: 'Wrong hose: it needs 100 mm more.',
      }),
      ...(status === 6 && { issue_validation_time: world.time(hours + 1) }),
    },
    lines: lines.map(([sp_id, issue_qty], at) => ({
      id: id * 10 + at,
      part: world.spareParts[sp_id - 1]!,
      values: { issue_qty, issue_details_remarks: '' },
    })),
  });
  return [
    issue(7101, 6, -24 * 18, [0, 4038], [[1, 2]]),
    issue(7102, 0, -2, [0, 4001], [[1, 1]]),
    issue(7103, 5, -5, [3, world.assets[3]!.id], [[5, 2]]),
    issue(7104, 9, -24 * 3, [0, 4001], [[1, 1]]),
    issue(
      7105,
      6,
      -24 * 6,
      [1, 2],
      [
        [8, 2],
        [15, 3],
      ],
    ),
    ...Array.from({ length: 14 }, (_, at) => issue(7106 + at, 6, -24 * (20 + at), [0, 4002 + at], [[at + 1, 1]])),
  ];
});

const kind: KindOfDocument = {
  kind: 'issue',
  right: 17,
  workflow: VALIDATORS,
  documents: issues,
  header: ['issue_location_id', 'employee_id', 'issue_cost_center_id', 'issue_destination', ...TARGETS, 'issue_time'],
  line: ['issue_qty', 'issue_details_remarks'],
  quantity: 'issue_qty',
  ownSubmission: true,
  row: (world, issue) => {
    const target = targetOf(world, issue);
    const requester = person(world, issue.values['employee_id']);
    return {
      creator: issue.creator.name,
      destination: [target?.code, target?.name].filter(Boolean).join(' '),
      ...{ code: issue.code, employee: `${requester?.code} ${requester?.name}` },
      ...{ employee_code: requester?.code, employee_name: requester?.name },
    };
  },
  isAsked: ({ values }, { wo_id }) =>
    !wo_id || (Number(values['issue_destination']) === 0 && values['wo_id'] === Number(wo_id)),
  names: (world, issue) => {
    const target = targetOf(world, issue);
    const destination = Number(issue.values['issue_destination']);
    const order = destination === 0 && target ? findOrder(world, target.id) : undefined;
    return {
      ...named('location', place(world, issue.values['issue_location_id'])),
      ...named('employee', person(world, issue.values['employee_id'])),
      ...(order ? { wo_name: order.wo_name, wo_status: order.wo_status } : named(NAMES[destination]!, target)),
    };
  },
  lineNames: (world, issue, { part }) => ({
    sp_current_quantity: levelIn(world, part, Number(issue.values['issue_location_id'])).quantity,
    issue_sp_unit_price: part.price,
  }),
  check: (world, values) => {
    if (!place(world, values['issue_location_id'])) throw refuse(400, 'The stock is missing.');
    if (!person(world, values['employee_id'])) throw refuse(400, 'The requester is missing.');
    if (!values[TARGETS[Number(values['issue_destination'])] ?? '']) throw refuse(400, 'The destination is missing.');
  },
  checkLine: (_, __, line) => {
    if (!(quantityOf(kind, line) > 0)) throw refuse(400, 'The quantity is missing.');
  },
  split: (_, __, line) => {
    const quantity = quantityOf(kind, line);
    return line.part.unit === 'l' && quantity > DRUM ? [DRUM, quantity - DRUM] : [quantity];
  },
  book: (world, issue) => {
    const from = Number(issue.values['issue_location_id']);
    for (const { part } of issue.lines) {
      const wanted = issue.lines
        .filter((line) => line.part === part)
        .reduce((sum, line) => sum + quantityOf(kind, line), 0);
      const { quantity = 0 } = levelsOf(world, part).find(({ stock_id }) => stock_id === from) ?? {};
      if (wanted > quantity) throw refuse(409, `Only ${quantity} ${part.unit} of ${part.code} are left.`);
    }
    for (const line of issue.lines) {
      const quantity = quantityOf(kind, line);
      move(world, line.part, from, -quantity);
      if (Number(issue.values['issue_destination']) === 1) {
        move(world, line.part, Number(issue.values['issue_to_stock_id']), quantity);
      }
      if (Number(issue.values['issue_destination']) === 0) {
        const { spareParts } = findOrder(world, issue.values['wo_id']);
        let planned = spareParts.find(({ sp_id }) => sp_id === line.part.id);
        if (!planned) {
          planned = createSparePartLine(world, line.part.id, { wo_sp_planned_quantity: 0 });
          spareParts.push(planned);
        }
        planned.issued_qty = (planned.issued_qty ?? 0) + quantity;
      }
    }
    issue.values['issue_validation_time'] = world.time();
  },
  moved: (line) => quantityOf(kind, line),
};

export const stockIssues: Area = (api) => {
  documentRoutes(api, kind);
  const path = `${M}/stock/issues/:id`;
  const byCode = `${A}/stock/issues/:code`;

  const submitTo = (call: Call<unknown>, to: number | string | undefined, workflow: number, status: number) => {
    const issue = openDocument(kind, call);
    if (!issue.lines.length) throw refuse(409, 'The issue has no lines.');
    const approver = found(call.world.people.find(({ id, code }) => id === Number(to) || code === to));
    needWorkflow(approver, workflow);
    issue.status = status;
    issue.submit_to = approver.id;
    call.push(approver, { type: 'issue', id: issue.id, alert: `Issue ${issue.id} waits for your approval` });
  };
  api.post<{ employee_code: string }>(`${path}/submit`, (call) =>
    submitTo(call, call.body.employee_code, VALIDATORS, 5),
  );
  api.post<{ issue_presubmitted_to: number }>(`${byCode}/presubmit`, (call) =>
    submitTo(call, Number(call.body.issue_presubmitted_to), PRE_APPROVERS, 1),
  );

  api.patch<{ field: string; value: number }>(byCode, (call) => {
    needWorkflow(call.user, PRE_APPROVERS);
    const issue = openDocument(kind, call);
    if (call.body.field !== 'issue_status' || Number(call.body.value) !== 2 || issue.status > 1) {
      throw refuse(409, 'The issue can no longer be approved before its submission.');
    }
    issue.status = 2;
    const [user, time] = [call.user.name, call.world.time()];
    Object.assign(issue.values, { issue_prevalidated_by: user, issue_prevalidated_time: time });
    return { user, time };
  });

  api.put<{ issue_decline_reason: string }>(`${path}/decline`, (call) => {
    if (!call.user.workflows[VALIDATORS]) needWorkflow(call.user, PRE_APPROVERS);
    const issue = openDocument(kind, call);
    issue.status = 9;
    const [user, now] = [call.user.name, call.world.time()];
    const { issue_decline_reason } = call.body;
    Object.assign(issue.values, { issue_decliner: user, issue_decline_time: now, issue_decline_reason });
    return { user, now };
  });

  /** Those who may approve the issues of a stock. */
  const approvers = (workflow: number) => (call: Call<unknown>) => {
    found(call.world.stocks.find(({ code }) => code === call.params['stock']));
    const rows = call.world.people.filter(({ workflows }) => workflows[workflow]);
    return { items: page(rows, call.query).map(({ id, code, name }) => ({ id, code, name })) };
  };
  api.get(`${A}/stock/list/:stock/validators/issues`, approvers(VALIDATORS));
  api.get(`${A}/stock/list/:stock/validators/pre_issues`, approvers(PRE_APPROVERS));

  api.get(`${M}/maintenance/work_orders/:id/spare_parts`, ({ world, user, params }) => {
    need(user, 17);
    return {
      items: findOrder(world, params['id']).spareParts.map(({ sp_id, wo_sp_planned_quantity, issued_qty }) => {
        const part = found(world.spareParts.find(({ id }) => id === sp_id));
        return {
          ...partNames(part),
          sp_current_quantity: part.quantity,
          wo_sp_planned_quantity,
          issued_quantity: issued_qty ?? 0,
          to_be_issued: Math.max(wo_sp_planned_quantity - (issued_qty ?? 0), 0),
          disabled: part.quantity <= 0,
        };
      }),
    };
  });
};
