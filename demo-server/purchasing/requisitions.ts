import { A, found, need, needWorkflow, page, refuse, Whole, type Area } from '../core/api';
import { attachments } from '../files/data';
import { sample, type World } from '../plant/world';
import type { Values } from '../stock/documents';
import { findOrder } from '../work-orders/access';
import {
  fieldsOf,
  findDocument,
  FINAL,
  purchaseRoutes,
  shown,
  submit,
  writtenHeader,
  type KindOfPurchase,
  type PurchaseDocument,
} from './documents';

interface Requisition extends PurchaseDocument {
  /** Why it was declined. */
  reason: string;
}

const FORM = [
  ...['requisition_description', 'requisition_wo_id', 'requisition_location_id'],
  ...fieldsOf('pur_requisition'),
];

const requisitions = sample((world: World): Requisition[] => {
  const [katrin, amelie, luc] = [world.people[3]!, world.people[1]!, world.people[4]!];
  const requisition = (
    [id, status, hours, sp_id]: [number, number, number, number],
    requisition_description: string,
    wo_id: number | null = null,
  ): Requisition => ({
    ...{ id, status, creator: id % 2 ? katrin : amelie, created: world.time(hours) },
    submit_to: status === 5 ? luc.id : null,
    reason: status === 9 ? 'Two of them lie in the casting hall cage.' : '',
    values: {
      requisition_description,
      requisition_wo_id: wo_id,
      requisition_location_id: world.locations[0]!.id,
      requisition_ff_1: wo_id ? 'Repair' : 'Stock',
      requisition_ff_2: '',
    },
    lines: [
      {
        id: id * 10,
        part: world.spareParts[sp_id - 1]!,
        values: {
          requisition_qty: (id % 4) + 1,
          requisition_estimated_unit_price: String(world.spareParts[sp_id - 1]!.price),
          requisition_date: world.day(14),
          requisition_details_remarks: '',
          requisition_details_supplier_id: (id % 5) + 1,
        },
      },
    ],
  });
  return [
    requisition([7401, 5, -5, 10], 'Lichtschranken für die Zellen A1 und A2', 4001),
    requisition([7402, 0, -2, 18], 'Flame detector for furnace 2'),
    requisition([7403, 9, -30, 11], 'Vacuum valve', 4002),
    ...Array.from({ length: 15 }, (_, at) =>
      requisition([7404 + at, 6, -24 * (4 + at), at + 1], `${world.spareParts[at]!.name} below the minimum`),
    ),
  ];
});

const kind: KindOfPurchase<Requisition> = {
  kind: 'requisition',
  right: 32,
  workflow: 4,
  documents: requisitions,
  header: FORM,
  line: [
    ...['requisition_qty', 'requisition_estimated_unit_price', 'requisition_date', 'requisition_details_remarks'],
    'requisition_details_supplier_id',
    ...fieldsOf('pur_requisition_deta'),
  ],
  row: (_, { values }) => ({ description: values['requisition_description'] }),
  item: (world, { values, reason }) => ({
    location: shown(world.locations.find(({ id }) => id === values['requisition_location_id'])),
    wo_name: values['requisition_wo_id'] ? findOrder(world, values['requisition_wo_id']).wo_name : '',
    requisition_cancel_description: reason,
  }),
  more: ({ world }, { id }) => ({
    attachments: attachments(world)
      .filter(({ page, target }) => page === 'requisition' && target === id)
      .map(({ id, name, ext }) => ({ id, name, ext })),
  }),
  lineNames: (world, _, { values }) => ({
    supplier: shown(world.suppliers.find(({ id }) => id === values['requisition_details_supplier_id'])),
  }),
  check: (world, values) => {
    if (!String(values['requisition_description']).trim()) throw refuse(400, 'The description is missing.');
    if (values['requisition_wo_id']) findOrder(world, values['requisition_wo_id']);
  },
};

export const purchaseRequisitions: Area = (api) => {
  purchaseRoutes(api, kind);
  const path = `${A}/purchase/requisitions`;

  /** Each request makes a requisition of its own: nothing tells a repeated one. */
  api.post<Values>(path, (call) => {
    const { world, user } = call;
    need(user, 32, 2);
    const values = writtenHeader(kind, call);
    const id = world.newId();
    const made = { id, status: 0, creator: user, created: world.time(), submit_to: null, reason: '' };
    requisitions(world).push({ ...made, values, lines: [] });
    return { id };
  });

  /** Saves the header, submits the requisition, or declines it: by its status. */
  api.put<Values>(`${path}/:id`, (call) => {
    const requisition = findDocument(kind, call);
    const { body } = call;
    const status = Number(body['requisition_status']);
    if (status === 9) {
      needWorkflow(call.user, kind.workflow);
      if (requisition.status >= FINAL) throw refuse(409, `Requisition ${requisition.id} has been decided meanwhile.`);
      requisition.reason = String(body['requisition_cancel_description'] ?? '');
      requisition.status = 9;
      return { description: requisition.reason };
    }
    if (status === 5 && body['submit_to']) {
      submit(call, kind, requisition, body['submit_to']);
    } else if (requisition.status >= FINAL) {
      return { rowCount: 0 };
    }
    requisition.values = writtenHeader(kind, call);
    return { rowCount: 1 };
  });

  api.get(`${A}/admin/validators/:workflow`, ({ world, params, query }) => ({
    items: page(
      world.people.filter(({ workflows }) => workflows[Number(params['workflow'])]),
      query,
      ['code', 'name'],
    ).map(({ id, code, name }) => ({ employee_id: id, employee_code: code, employee_name: name })),
  }));

  api.get(`${A}/print/purchase_requisition/:id`, (call) => {
    const { id, values, lines } = findDocument(kind, call);
    const rows = lines.map((line) => `<tr><td>${line.part.code}</td><td>${line.values['requisition_qty']}</td></tr>`);
    const title = found(values['requisition_description']);
    return new Whole({ content: `<h1>Requisition ${id}</h1><p>${title}</p><table>${rows.join('')}</table>` });
  });
};
