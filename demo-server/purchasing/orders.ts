import { A, found, M, need, needWorkflow, refuse, type Call, type Area } from '../core/api';
import type { Person } from '../plant/people';
import { sample, type World } from '../plant/world';
import { named, type Values } from '../stock/documents';
import {
  findDocument,
  FINAL,
  purchaseRoutes,
  refuseFinal,
  shown,
  submit,
  writtenHeader,
  type KindOfPurchase,
  type PurchaseDocument,
} from './documents';
import { referencesOf } from './suppliers';

interface Answer {
  wk_id: number;
  wk_result: string;
  wk_name: string;
  wk_remarks: string;
  wk_added_by: string;
  wk_added_time: string;
}

interface Order extends PurchaseDocument {
  code: string;
  /** The step of the approval that waits. */
  next: number | null;
  answers: Answer[];
  cancelled?: { user: string; time: string; reason: string };
}

/** The steps of the approval, one after the other, and the role that answers each; administrators answer all. */
const STEPS = [
  { id: 31, name: 'Budget', role: 1 },
  { id: 32, name: 'Einkaufsleitung', role: 5 },
];
const ANSWERS = ['Approve', 'Reject', 'Send back'];
const [APPROVED, REJECTED, SENT_BACK] = [888, 999, 0];

const maySign = ({ role }: Person, step: (typeof STEPS)[number]) => role === 0 || role === step.role;

const stepOf = (user: Person, { next }: Pick<Order, 'next'>) => {
  const step = STEPS.find(({ id }) => id === next);
  const wf_can_sign = !!step && maySign(user, step);
  return {
    item: step && { wf_can_sign, workflow_name: step.name },
    buttons: wf_can_sign ? ANSWERS.map((button_name) => ({ button_name, button_result: button_name })) : [],
  };
};

const FORM = ['supplier_id', 'order_location_id', 'order_description'];

const orders = sample((world: World): Order[] => {
  const [katrin, luc] = [world.people[3]!, world.people[4]!];
  const order = (
    [id, status, hours]: [number, number, number],
    supplier_id: number,
    order_description: string,
    lines: [sp_id: number, order_qty: number][],
  ): Order => ({
    ...{ id, code: `PO-${id}`, status, creator: luc, created: world.time(hours), submit_to: null },
    values: { supplier_id, order_location_id: world.locations[0]!.id, order_description },
    lines: lines.map(([sp_id, order_qty], at) => ({
      id: id * 10 + at,
      part: world.spareParts[sp_id - 1]!,
      values: {
        order_qty,
        order_unit_price: world.spareParts[sp_id - 1]!.price,
        order_request_date: world.day(10),
      },
    })),
    next: status === 5 ? (id % 2 ? 31 : 32) : null,
    answers:
      status === 5 && id % 2
        ? []
        : status > 0
          ? [
              {
                ...{ wk_id: id, wk_result: 'Approve', wk_name: 'Budget', wk_remarks: 'Within the budget of hall A.' },
                ...{ wk_added_by: shown(katrin), wk_added_time: world.time(hours + 1) },
              },
            ]
          : [],
    cancelled:
      status === 9
        ? { user: shown(katrin), time: world.time(hours + 3), reason: 'Please ask for a second offer.' }
        : undefined,
  });
  return [
    order([7601, 5, -6], 1, 'Schläuche und Dichtungen für den Stillstand im Januar', [
      [1, 12],
      [2, 4],
    ]),
    order([7602, 5, -9], 6, 'Sensors', [[9, 30]]),
    order([7603, 0, -3], 2, 'Bearings for the pumps', [
      [5, 40],
      [6, 2],
    ]),
    order([7604, 9, -50], 4, 'Light barriers', [[10, 6]]),
    ...Array.from({ length: 14 }, (_, at) =>
      order([7606 + at, 6, -24 * (5 + at)], (at % 8) + 1, world.spareParts[at]!.name, [[at + 1, at + 3]]),
    ),
  ];
});

const supplierOf = (world: World, { values }: Order) =>
  world.suppliers.find(({ id }) => id === Number(values['supplier_id']));

const kind: KindOfPurchase<Order> = {
  kind: 'order',
  right: 15,
  workflow: 18,
  documents: orders,
  header: FORM,
  line: ['order_qty', 'order_unit_price', 'order_request_date'],
  row: (world, order) => ({
    ...named('supplier', supplierOf(world, order)),
    description: order.values['order_description'],
  }),
  item: (world, order) => ({
    order_code: order.code,
    ...named('supplier', supplierOf(world, order)),
    location: shown(world.locations.find(({ id }) => id === order.values['order_location_id'])),
    order_cancelled_by: order.cancelled?.user,
    order_cancelled_time: order.cancelled?.time,
    order_cancel_description: order.cancelled?.reason,
    order_next_workflow_id: order.next,
    workflow_name: STEPS.find(({ id }) => id === order.next)?.name ?? null,
  }),
  more: ({ user }, order) => ({ workflows: order.answers, wk_buttons: stepOf(user, order).buttons }),
  lineNames: (world, order, { part }) => {
    const reference = referencesOf(world, Number(order.values['supplier_id'])).find((known) => known.part === part);
    return { sp_reference: reference?.number ?? '', sp_reference_id: reference?.id ?? '' };
  },
  check: (world, values) => {
    if (!world.suppliers.some(({ id }) => id === Number(values['supplier_id']))) {
      throw refuse(400, 'The supplier is missing.');
    }
  },
};

interface ApprovalRequest {
  wk_page_id: number;
  wk_record_id: number;
  workflow_id?: number;
  wk_result?: string;
  wk_remarks?: string;
}

export const purchaseOrders: Area = (api) => {
  purchaseRoutes(api, kind);
  const path = `${M}/purchase/orders`;

  /** Each request makes an order of its own: nothing tells a repeated one. */
  api.post<Values>(path, (call) => {
    const { world, user } = call;
    need(user, 15);
    const values = writtenHeader(kind, call);
    const [id, created] = [world.newId(), world.time()];
    const code = `PO-${id}`;
    const made = { id, code, status: 0, creator: user, created, submit_to: null, next: null };
    orders(world).push({ ...made, values, lines: [], answers: [] });
    return { id, code, updated: created };
  });
  api.put<Values>(`${path}/:id`, (call) => {
    const order = findDocument(kind, call);
    if (order.status >= FINAL) return { rowCount: 0 };
    order.values = writtenHeader(kind, call);
    return { rowCount: 1 };
  });

  const byCode = ({ world, user, params }: Call<unknown>) => {
    need(user, 15);
    return found(orders(world).find(({ code }) => code === params['code']));
  };
  api.put<Values>(`${A}/purchase/purchase_orders/:code`, (call) =>
    submit(call, kind, byCode(call), call.body['submit_to']),
  );
  api.post<Values>(`${A}/purchase/purchase_orders/:code/cancel`, (call) => {
    needWorkflow(call.user, kind.workflow);
    const order = byCode(call);
    refuseFinal(order);
    const [user, time] = [shown(call.user), call.world.time()];
    order.status = 9;
    order.cancelled = { user, time, reason: String(call.body['order_cancel_description'] ?? '') };
    return { user, time };
  });

  const asked = ({ world, user, body }: Call<ApprovalRequest>) => {
    need(user, 15);
    if (body.wk_page_id !== 15) throw refuse(404, 'NOT_FOUND');
    const order = found(orders(world).find(({ id }) => id === Number(body.wk_record_id)));
    refuseFinal(order);
    return order;
  };
  /** Calls those who answer the next step, and tells the caller about it. */
  const goTo = ({ world, user, push }: Call<unknown>, order: Order, next: number) => {
    order.next = next;
    const step = STEPS.find(({ id }) => id === next);
    for (const person of step ? world.people.filter((known) => maySign(known, step)) : []) {
      push(person, { type: 'order', id: order.id, alert: `Purchase order ${order.id} waits for your answer` });
    }
    const { item, buttons } = stepOf(user, order);
    return { wk_next_workflow_id: next, ...(item && { next_item: item }), wk_buttons: buttons };
  };

  api.post<ApprovalRequest>(`${A}/admin/process_workflow_init`, (call) => {
    const order = asked(call);
    if (order.status !== 0 || !order.lines.length) throw refuse(409, `Purchase order ${order.id} can't be submitted.`);
    order.status = 5;
    return goTo(call, order, STEPS[0]!.id);
  });

  api.post<ApprovalRequest>(`${A}/admin/process_workflow`, (call) => {
    const { world, user, body } = call;
    const order = asked(call);
    const at = STEPS.findIndex(({ id }) => id === order.next);
    const step = STEPS[at];
    if (order.status !== 5 || !step || step.id !== body.workflow_id) {
      const last = order.answers.at(-1);
      throw refuse(409, `This step has been answered already: ${last?.wk_added_by}, ${last?.wk_result}`);
    }
    if (!maySign(user, step)) throw refuse(403, 'You are not allowed to do this.');
    const answer = ANSWERS.indexOf(String(body.wk_result));
    if (answer < 0) throw refuse(400, 'There is no such answer.');
    const [wk_id, name, time, wk_remarks] = [world.newId(), shown(user), world.time(), (body.wk_remarks ?? '').trim()];
    const wk_result = ANSWERS[answer]!;
    const given = { wk_result, wk_name: step.name, wk_remarks, wk_added_by: name, wk_added_time: time };
    order.answers.push({ wk_id, ...given });
    const next = [STEPS[at + 1]?.id ?? APPROVED, REJECTED, SENT_BACK][answer]!;
    if (next === APPROVED) order.status = FINAL;
    if (next === SENT_BACK) order.status = 0;
    if (next === REJECTED) Object.assign(order, { status: 9, cancelled: { user: name, time, reason: wk_remarks } });
    return { id: wk_id, wk_remarks, user: name, time, ...goTo(call, order, next) };
  });
};
