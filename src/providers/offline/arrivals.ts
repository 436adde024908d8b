import { inject, Injectable } from '@angular/core';
import type { Attachment, AttachmentPage } from '../records/attachment';
import { WORK_ORDERS } from '../records/work-order-paths';
import { API, Data, EamServer, Items, MOBILE } from '../server/eam-server';
import { RequestFailure } from '../server/request-failure';
import { sameValue } from '../same-value';
import { AttachmentEntry, EmployeeLineEdit, Id, isIn, LineEdit, Queued, Waiting } from './entries';
import { hasTaken, isAsSeen, isMadeBy, WorkOrderRecords } from './lay-entry';
import type { NewWorkOrder } from './new-work-order';
import { Outbox } from './outbox';
import { isRefusal } from './refusal';

const OPTIONS = { timeout: 20_000 };

/** Where records stand that have files. Those of assets and spare parts go by a code, which only their screens know. */
const RECORDS: Partial<Record<AttachmentPage, string>> = {
  mr: `${MOBILE}/requests/requests`,
  permit: `${MOBILE}/maintenance/permits`,
  requisition: `${MOBILE}/purchase/requisitions`,
  calibration: `${API}/assets/calibrations`,
};

/** A row of a list of work orders. */
interface NewRow {
  id: number;
  name: string;
  asset_code: string;
}

/** Among which records a new one would be, and whether one of them is like it. */
interface Place<Row> {
  list: () => Promise<Row[]>;
  isLike: (row: Row) => boolean;
}

/**
 * Knows what has reached the server although its answer was lost: to the server a repetition is something new. Of new
 * records and files only what has come since the earlier try counts.
 */
@Injectable({ providedIn: 'root' })
export class Arrivals {
  private readonly server = inject(EamServer);
  private readonly outbox = inject(Outbox);

  /**
   * Sends what hasn't arrived before; for what has, the answer is what was found of it. `files` reads those of the
   * record, where its screen knows how.
   */
  async send<Reply>(
    entries: readonly Waiting[],
    request: (left: readonly Waiting[]) => Promise<Reply>,
    files?: () => Promise<Attachment[]>,
  ): Promise<Reply> {
    const [entry] = entries;
    if (isIn(entry, 'sync_attachment')) {
      const list = files ?? this.filesOf(entry);
      const isLike = ({ name }: Attachment) => bareName(name) === bareName(entry.file);
      const file = list && (await this.find(entry, { list, isLike }));
      if (file) return file as Reply;
    } else if (isIn(entry, 'sync_new_wo')) {
      const found = await this.find(entry, this.placeOfWorkOrder(entry));
      if (found) return { data: { id: found.id } } as Reply;
    } else if (isIn(entry, 'sync_fa')) {
      const isNew = entry.type === 'employee' && !entry.data.wo_employee_id;
      const line = isNew && (await this.find(entry, this.placeOfLine(entry)));
      // It may have been changed since, and is sent as that line.
      if (line) this.outbox.nameLine(entry.data, line.id);
    } else {
      entries = await this.withoutArrived(entries);
      if (!entries.length) return {} as Reply;
    }
    try {
      const reply = await request(entries);
      const made = (reply as Partial<Data<{ id?: Id | null }>> | undefined)?.data;
      if (!isIn(entry, 'sync_task')) this.claim(entry, made?.id);
      return reply;
    } catch (failure) {
      // What was refused hasn't arrived; of what broke down on the server nobody knows.
      if (isRefusal(failure) && failure.status < 500) for (const { queued } of entries) queued.before = undefined;
      throw failure;
    }
  }

  /** What a colleague has changed since the user decided about it. Of a new status the server itself judges. */
  async overtaken(entries: readonly Waiting[]): Promise<Waiting[]> {
    const bound = entries.filter(
      // What the user himself has outdated is followed by that.
      (entry) =>
        entry.queued.seen &&
        (!isIn(entry, 'sync_status') || entry.queued.before) &&
        !this.outbox.newerThan(entry).length,
    );
    const orders = [...new Set(bound.map(({ queued }) => queued.wo_id!))];
    const found = orders.map(async (wo_id) => {
      const records = await look(() => this.workOrder(wo_id));
      return bound.filter((entry) => entry.queued.wo_id === wo_id && records && !isAsSeen(records, entry));
    });
    return (await Promise.all(found)).flat();
  }

  /** Finds what an earlier try has made, or notes what is there before the next one. */
  private async find<Row extends { id?: Id | null }>(entry: Waiting, place: Place<Row>): Promise<Row | undefined> {
    const { queued } = entry;
    const rows = await look(place.list);
    if (!rows) return undefined;
    // What it takes the place of may have arrived.
    queued.before ??= this.outbox.outdatedBy([entry]).find((older) => older.queued.before)?.queued.before;
    const { before } = queued;
    const found = before && rows.find((row) => !before.includes(String(row.id)) && place.isLike(row));
    if (found) {
      this.claim(entry, found.id);
      return found;
    }
    queued.before = rows.map(({ id }) => String(id));
    await this.outbox.save(queued.queue);
    return undefined;
  }

  /** No other entry is taken for what this one has made. */
  private claim({ queued }: Waiting, id?: Id | null): void {
    if (!id) return;
    for (const other of this.outbox.entries) {
      if (other.queued.queue === queued.queue) other.queued.before?.push(String(id));
    }
  }

  private filesOf({ page, target_id, queued }: Queued<AttachmentEntry>): (() => Promise<Attachment[]>) | undefined {
    const { wo_id } = queued;
    if (wo_id !== undefined) return async () => (await this.workOrder(wo_id)).attachments;
    type Reply = Data<{ attachments: Attachment[] }>;
    const path = RECORDS[page];
    if (!path) return undefined;
    return async () => (await this.server.get<Reply>(`${path}/${target_id}`, OPTIONS)).data.attachments;
  }

  private placeOfWorkOrder({ wo_name, asset_code, queued }: Queued<NewWorkOrder>): Place<NewRow> {
    // Its name may have been changed since.
    const { sent = { wo_name, asset_code } } = queued;
    const query = { p: 1, q: sent.wo_name, page_type: 'i_created', list_type: 'all' };
    return {
      list: async () => (await this.server.get<Items<NewRow>>(WORK_ORDERS, { ...OPTIONS, query })).data.items,
      isLike: (row) => row.name.trim() === sent.wo_name.trim() && sameValue(row.asset_code, sent.asset_code),
    };
  }

  private placeOfLine(edit: Queued<LineEdit>): Place<EmployeeLineEdit & { id?: Id | null }> {
    return {
      list: async () =>
        (await this.workOrder(edit.wo_id)).employees.map((line) => ({ ...line, id: line.wo_employee_id })),
      isLike: (line) => isMadeBy(line, edit),
    };
  }

  /** Of status, feedback and readings the work order itself tells; all else that is sent again changes nothing. */
  private async withoutArrived(entries: readonly Waiting[]): Promise<readonly Waiting[]> {
    const arrived = new Set<Waiting>();
    const tried = entries.filter(({ queued }) => queued.before && queued.wo_id !== undefined);
    for (const wo_id of new Set(tried.map(({ queued }) => queued.wo_id!))) {
      const records = await look(() => this.workOrder(wo_id));
      const own = tried.filter(({ queued }) => queued.wo_id === wo_id);
      const taken = own.filter((entry) => records && hasTaken(records, entry));
      // Statuses follow one another: the last one tells of those before it.
      const status = taken.findLast((entry) => isIn(entry, 'sync_status'));
      const isPassed = (entry: Waiting) => isIn(entry, 'sync_status') && entry.queued.at < (status?.queued.at ?? 0);
      for (const entry of own) if (taken.includes(entry) || isPassed(entry)) arrived.add(entry);
    }
    const left = entries.filter((entry) => !arrived.has(entry));
    const added = left.filter((entry) => !entry.queued.before && !isIn(entry, 'sync_task'));
    for (const { queued } of added) queued.before = [];
    await this.outbox.saveAll(added);
    return left;
  }

  private workOrder(wo_id: Id): Promise<WorkOrderRecords> {
    return this.server.get(`${WORK_ORDERS}/${wo_id}`, OPTIONS);
  }
}

/** Some lists leave the extension out of the name. */
const bareName = (name: string): string => name.replace(/\.[^.]+$/, '').toLowerCase();

/** Undefined for who may not look: he may send all the same. */
async function look<Result>(read: () => Promise<Result>): Promise<Result | undefined> {
  try {
    return await read();
  } catch (failure) {
    if (!isRefusal(failure)) throw failure;
    // Of a server that breaks down nobody knows: like one that isn't reached.
    if (failure.status >= 500) throw new RequestFailure({ status: 0 });
    return undefined;
  }
}
