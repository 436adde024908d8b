import { inject, Injectable } from '@angular/core';
import type { Attachment } from '../records/attachment';
import { AttachmentProvider } from '../records/attachment-provider';
import { Data, EamServer, MOBILE, Written } from '../server/eam-server';
import { RequestFailure } from '../server/request-failure';
import { WORK_ORDERS, WORK_ORDERS_API } from '../records/work-order-paths';
import { AttachmentEntry, isIn, QueueName, SignatureEntry, unqueued, Waiting, WoEditEntry } from './entries';
import { lineToSend, WorkOrderRecords } from './lay-entry';
import { NewWorkOrder, WorkOrderCreation, travelling } from './new-work-order';

/**
 * How long a request may go without an answer. Its screen has long let go by then, but the work behind it waits: in bad
 * reception some requests are never answered.
 */
export const TIMEOUT = 20_000;
const OPTIONS = { timeout: TIMEOUT };

/** The most task results, or readings, that the server takes at once. */
export const BATCH = 80;

/** What goes in one request, in the order in which the server takes it. */
const TOGETHER: QueueName[] = ['sync_status', 'sync_task', 'sync_feedback'];

/** How each kind of waiting work travels. */
@Injectable({ providedIn: 'root' })
export class QueueRequests {
  private readonly server = inject(EamServer);
  private readonly attCtrl = inject(AttachmentProvider);

  /** Those at the head of a list that can go together without one overtaking another. */
  together(entries: readonly Waiting[]): Waiting[] {
    const [{ queued: first }] = entries;
    if (first.queue !== 'sync_reading' && !TOGETHER.includes(first.queue)) return entries.slice(0, 1);
    let place = TOGETHER.indexOf(first.queue);
    const end = entries.findIndex(({ queued }) => {
      const next = TOGETHER.indexOf(queued.queue);
      const fits = first.queue === 'sync_reading' ? queued.queue === first.queue : next >= place;
      place = next;
      return !fits;
    });
    return entries.slice(0, Math.min(BATCH, end < 0 ? BATCH : end));
  }

  /** Entries that go together, or a single one. */
  send(entries: readonly Waiting[]): Promise<unknown> {
    const [entry] = entries;
    if (isIn(entry, 'sync_new_wo')) {
      // Feedback since the first attempt follows by itself: each word once.
      const { wo_feedback = entry.wo_feedback } = entry.queued.sent ?? {};
      return this.create({ ...unqueued(entry), wo_feedback } as NewWorkOrder);
    }
    if (isIn(entry, 'sync_attachment')) return this.upload(entry);
    if (isIn(entry, 'sync_fa')) return this.edit(entry);
    return isIn(entry, 'sync_reading') ? this.readings(entries) : this.sync(entries);
  }

  async create(wo: WorkOrderCreation, signal?: AbortSignal): Promise<Data<Written>> {
    const reply = await this.server.post<Data<Written>>(WORK_ORDERS, travelling(wo), { ...OPTIONS, signal });
    // Without a number nothing can follow it.
    if (!reply.data?.id) throw new RequestFailure({ status: 0 });
    return reply;
  }

  /** Status changes, task results and feedback; none at all tries out the connection. */
  sync(entries: readonly Waiting[]): Promise<object> {
    const [d, e, g] = TOGETHER.map((queue) => entries.filter((entry) => isIn(entry, queue)).map(unqueued));
    return this.server.put(`${MOBILE}/maintenance/sync`, { d, e, g, h: [] }, OPTIONS);
  }

  readings(entries: readonly Waiting[]): Promise<unknown> {
    return this.server.put(`${MOBILE}/maintenance/sync_parameters`, { p: entries.map(unqueued) }, OPTIONS);
  }

  async upload({ file, page, target_id, source }: AttachmentEntry): Promise<Attachment> {
    try {
      return await this.attCtrl.uploadAttachmentNew({ file, page, target_id, source, loading: false });
    } catch (failure) {
      // A file that is gone from the device is as much a case for the user as one that the server refuses.
      throw failure instanceof RequestFailure ? failure : new RequestFailure({ status: 404, statusText: 'NOT_FOUND' });
    }
  }

  /** `now` is the work order as it was just read; without it a line that the server has is looked up. */
  async edit(edit: WoEditEntry, now?: WorkOrderRecords): Promise<Data<Written>> {
    const path = `${WORK_ORDERS}/${edit.wo_id}`;
    switch (edit.type) {
      case 'employee':
        now ??= edit.changed && (await this.server.get<WorkOrderRecords>(path, OPTIONS));
        return this.server.post(`${path}/employees`, lineToSend(edit, now?.employees), OPTIONS);
      case 'fa':
        return this.server.patch(`${path}/fa/`, edit.data, OPTIONS);
      case 'patch':
        return this.server.patch(path, edit.data, OPTIONS);
      case 'wo_task_result': {
        const { wo_task_id, wo_task_result } = edit.data;
        const task = `${WORK_ORDERS_API}/${edit.wo_id}/tasks_freefields/${wo_task_id}`;
        return this.server.post(task, { wo_task_result }, OPTIONS);
      }
      default:
        return this.server.post(`${path}/signature`, signatureOf(edit), OPTIONS);
    }
  }
}

function signatureOf({ type, data_URI, wo_id, asset_id }: SignatureEntry): SignatureEntry {
  return { type, data_URI, wo_id, asset_id };
}
