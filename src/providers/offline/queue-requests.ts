import { inject, Injectable } from '@angular/core';
import type { Attachment } from '../attachment';
import { AttachmentProvider } from '../attachment-provider';
import { Data, EamServer, MOBILE, RequestOptions, Written } from '../eam-server';
import { RequestFailure } from '../request-failure';
import { WORK_ORDERS, WORK_ORDERS_API } from '../work-order-paths';
import type { AttachmentEntry, SignatureEntry, WoEditEntry } from './entries';
import { WorkOrderCreation, withOffsets } from './new-work-order';

/** In bad reception nothing ever answers, and a sync that waits for it can't be started again. */
const TIMEOUT = 60_000;

/** How each kind of waiting work travels. */
@Injectable({ providedIn: 'root' })
export class QueueRequests {
  private readonly server = inject(EamServer);
  private readonly attCtrl = inject(AttachmentProvider);

  create(wo: WorkOrderCreation): Promise<Data<Written>> {
    return this.server.post(WORK_ORDERS, withOffsets(wo), { timeout: 30_000 });
  }

  /** Status changes, task results and feedback go together. */
  sync(d: object[], e: object[], g: object[]): Promise<unknown> {
    return this.server.put(`${MOBILE}/maintenance/sync`, { d, e, g, h: [] }, { timeout: TIMEOUT });
  }

  readings(p: object[]): Promise<unknown> {
    return this.server.put(`${MOBILE}/maintenance/sync_parameters`, { p }, { timeout: TIMEOUT });
  }

  async upload({ file, page, target_id, source }: AttachmentEntry): Promise<Attachment> {
    try {
      return await this.attCtrl.uploadAttachmentNew({ file, page, target_id, source, loading: false });
    } catch (failure) {
      // A file that is gone from the device is as much a case for the user as one that the server refuses.
      throw failure instanceof RequestFailure ? failure : new RequestFailure({ status: 404, statusText: 'NOT_FOUND' });
    }
  }

  edit(edit: WoEditEntry, options: RequestOptions = { timeout: TIMEOUT }): Promise<Data<Written>> {
    const path = `${WORK_ORDERS}/${edit.wo_id}`;
    switch (edit.type) {
      case 'employee':
        return this.server.post(`${path}/employees`, edit.data, options);
      case 'fa':
        return this.server.patch(`${path}/fa/`, edit.data, options);
      case 'patch':
        return this.server.patch(path, edit.data, options);
      case 'wo_task_result': {
        const { wo_task_id, wo_task_result } = edit.data;
        const task = `${WORK_ORDERS_API}/${edit.wo_id}/tasks_freefields/${wo_task_id}`;
        return this.server.post(task, { wo_task_result }, options);
      }
      default:
        return this.server.post(`${path}/signature`, signatureOf(edit), options);
    }
  }
}

function signatureOf({ type, data_URI, wo_id, asset_id }: SignatureEntry): SignatureEntry {
  return { type, data_URI, wo_id, asset_id };
}
