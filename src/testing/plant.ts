import type { EmployeeLineEdit } from '../providers/offline/entries';
import { feedbackEntry } from '../providers/offline/feedback-entry';

/** Numbers that look random, and are the same for the same seed. */
export function randomNumbers(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let value = Math.imul(state ^ (state >>> 15), 1 | state);
    value = (value + Math.imul(value ^ (value >>> 7), 61 | value)) ^ value;
    return ((value ^ (value >>> 14)) >>> 0) / 2 ** 32;
  };
}

export interface PlantOrder {
  wo_id: number;
  status: number;
  fields: Record<string, unknown>;
  /** Results, remarks, readings and choices, by task. */
  tasks: Record<number, Record<string, unknown>>;
  feedback: { text: string; time: string }[];
  lines: (EmployeeLineEdit & { wo_employee_id: number })[];
  files: { id: number; name: string; ext: string }[];
  signatures: Record<number, string>;
  timestamp?: number;
}

type Body = Record<string, never>;

/**
 * The server, as strict as it may be: it knows no repetition, and forgives no work on a work order that hasn't been
 * started.
 */
export class Plant {
  readonly orders = new Map<number, PlantOrder>();
  /** Each that was taken of a parameter. */
  readonly readings: string[] = [];
  private lastId = 1000;

  order(wo_id: number): PlantOrder {
    const known = this.orders.get(wo_id);
    if (known) return known;
    const order = { wo_id, status: 3, fields: {}, tasks: {}, feedback: [], lines: [], files: [], signatures: {} };
    this.orders.set(wo_id, order);
    return order;
  }

  /** Gives the reply, or throws a text: the refusal. */
  answer(method: string, path: string, body: unknown): unknown {
    const order = () => this.order(Number(/work_orders(?:_status)?\/(\d+)/.exec(path)?.[1]));
    const last = Number(/(\d+)\/?$/.exec(path)?.[1]);
    const of = body as Body;
    const data = (reply: object = {}) => ({ data: reply });
    if (method === 'GET') return path.endsWith('/work_orders') ? data({ items: this.created }) : bundleOf(order());
    if (path.endsWith('/maintenance/sync')) return data(this.sync(of));
    if (path.endsWith('/sync_parameters')) {
      for (const { i, v } of of['p'] as Body[]) this.read(i, v);
      return data();
    }
    if (path.includes('/work_orders_status/')) {
      this.setStatus(order(), of['status']);
      return data({ updated: '2026-03-01 08:00:00', sops: [] });
    }
    if (path.includes('/readings')) {
      this.read(of['wo_task_id'], of['parameter_reading_value']);
      return data({ result_reading: '' });
    }
    if (path.includes('/tasks_freefields/')) {
      this.setTask(last, { wo_task_result: of['wo_task_result'] });
      return data();
    }
    if (path.endsWith('/tasks/')) {
      for (const at of [1, 2, 3]) {
        const id = order().wo_id * 100 + at;
        const changes = { task_result_code: of['task_result_code'], wo_task_remark: of['wo_task_remark'] };
        if (!order().tasks[id]?.['task_result_code']) this.setTask(id, changes);
      }
      return data({ rowCount: 1 });
    }
    if (path.includes('/tasks/')) {
      this.setTask(last, { task_result_code: Number(of['task_result_code']), wo_task_remark: of['wo_task_remark'] });
      return data({ rowCount: 1 });
    }
    if (path.endsWith('/fa/')) {
      Object.assign(order().fields, body);
      return data();
    }
    if (path.endsWith('/signature')) {
      order().signatures[of['type']] = of['data_URI'];
      if (of['type'] === 2) this.setStatus(order(), 6);
      return data({ updated: '2026-03-01 08:00:00', employee: 'E9 Jo' });
    }
    if (path.includes('/employees')) return data({ id: this.setLine(order(), { ...of, wo_employee_id: last }, of) });
    if (path.endsWith('/files/attachments')) return data(this.upload(body as FormData));
    if (method === 'PATCH') {
      order().fields[of['field']] = of['value'];
      return data({ rowCount: 1 });
    }
    if (method === 'POST' && path.endsWith('/work_orders')) return data({ id: this.create(of) });
    throw new Error(`The plant doesn't know ${method} ${path}`);
  }

  private sync({ d, e, g }: Record<string, Body[]>): object {
    for (const { w, s } of d) this.setStatus(this.order(w), s);
    for (const { i, c, r } of e) this.setTask(i, { task_result_code: c, wo_task_remark: r });
    for (const { w, f, t } of g) this.order(w).feedback.push({ text: f, time: t });
    return {};
  }

  private read(task: number, value: unknown): void {
    this.setTask(task, { reading: value });
    this.readings.push(`${task}: ${String(value)}`);
  }

  private setStatus(order: PlantOrder, status: number): void {
    if (order.status === 6 && status < 6) throw new Error('Already finished');
    if (status === 6 && order.status < 5) throw new Error('Not started');
    order.status = status;
  }

  /** Task 302 belongs to work order 3. */
  private setTask(id: number, changes: object): void {
    const order = this.order(Math.floor(id / 100));
    if (order.status < 4) throw new Error(`Task ${id} before the start`);
    order.tasks[id] = { ...order.tasks[id], ...changes };
  }

  private setLine({ lines }: PlantOrder, ofPath: { wo_employee_id: number }, input: EmployeeLineEdit): number {
    const id = Number(input.wo_employee_id) || (ofPath.wo_employee_id > 1000 ? ofPath.wo_employee_id : 0);
    const known = lines.find(({ wo_employee_id }) => wo_employee_id === id);
    if (id && !known) throw new Error(`There is no line ${id}`);
    const line = { ...input, wo_employee_id: known?.wo_employee_id ?? ++this.lastId };
    if (known) Object.assign(known, { ...line, timestamp: known.timestamp });
    else lines.push(line);
    return line.wo_employee_id;
  }

  private upload(form: FormData): { id: number; file_name: string; ext: string } {
    const target = Number(form.get('id'));
    const { files } = this.order(form.get('page') === 'wo' ? target : Math.floor(target / 100));
    const { name } = form.get('file') as File;
    const file = { id: ++this.lastId, name, ext: 'jpg' };
    files.push(file);
    return { id: file.id, file_name: name, ext: 'jpg' };
  }

  private get created(): object[] {
    const made = [...this.orders.values()].filter(({ timestamp }) => timestamp);
    return made.map(({ wo_id, fields }) => ({ id: wo_id, name: fields['wo_name'], asset_code: fields['asset_code'] }));
  }

  private create(body: Body): number {
    const timestamp = Number(body['timestamp']);
    const order = this.order(++this.lastId);
    Object.assign(order, { timestamp, status: body['wo_status'] ?? 0 });
    Object.assign(order.fields, { wo_name: body['wo_name'], asset_code: body['asset_code'] });
    if (body['wo_downtime']) order.fields['wo_downtime'] = body['wo_downtime'];
    return order.wo_id;
  }
}

function bundleOf({ wo_id, status, fields, tasks, feedback, lines, files, signatures }: PlantOrder) {
  const signature = (type: number) => ({
    uploader: signatures[type] ? 'E9 Jo' : '',
    time: '',
    base64: signatures[type] ?? '',
  });
  return structuredClone({
    wo: {
      ...fields,
      ...{ wo_id, wo_status: status, wo_start_time: 0, wo_last_start_time: 0, type_code: '', speciality_code: '' },
      wo_feedback: feedback.map(({ text, time }) => feedbackEntry('Jo', time, text)).join(''),
    },
    tasks: [
      {
        asset: 'P-1 Pump',
        asset_task: [1, 2, 3].map((at) => {
          const wo_task_id = wo_id * 100 + at;
          const blank = { task_result_code: 0, wo_task_remark: '', reading: null, wo_task_result: '' };
          return { wo_id, wo_task_id, asset_code: 'P-1', parameter_code: 'P', ...blank, ...tasks[wo_task_id] };
        }),
      },
    ],
    employees: lines.map(({ timestamp, ...line }) => line),
    attachments: files,
    spare_parts: [],
    authorization: signature(1),
    acceptance: signature(2),
  });
}
