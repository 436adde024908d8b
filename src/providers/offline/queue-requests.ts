import { inject, Injectable } from '@angular/core';
import { API, Data, EamServer, MOBILE, RequestOptions, Written } from '../eam-server';
import { RequestFailure } from '../request-failure';
import type { AttachmentEntry, SignatureEntry, WoEditEntry } from './entries';
import { FILE_UPLOAD, replyIn, TransferError, TransferResult } from './file-upload';
import type { WorkOrderCreation } from './new-work-order';

export const WORK_ORDERS = `${MOBILE}/maintenance/work_orders`;

/** What the server makes of an uploaded file. */
export interface UploadedFile {
  id: number;
  file_name: string;
  ext: string;
}

/** How each kind of waiting work travels. */
@Injectable({ providedIn: 'root' })
export class QueueRequests {
  private readonly server = inject(EamServer);
  private readonly attCtrl = inject(FILE_UPLOAD);

  create(wo: WorkOrderCreation): Promise<Data<Written>> {
    return this.server.post(WORK_ORDERS, wo);
  }

  /** Status changes, task results and feedback go together. */
  sync(d: object[], e: object[], g: object[]): Promise<unknown> {
    return this.server.put(`${MOBILE}/maintenance/sync`, { d, e, g, h: [] });
  }

  readings(p: object[]): Promise<unknown> {
    return this.server.put(`${MOBILE}/maintenance/sync_parameters`, { p });
  }

  async upload({ file, page, target_id, source }: AttachmentEntry): Promise<Data<UploadedFile>> {
    return replyOf(await this.attCtrl.uploadAttachmentNew({ file, page, target_id, source, loading: false }));
  }

  edit(edit: WoEditEntry, options?: RequestOptions): Promise<Data<Written>> {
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
        const task = `${API}/maintenance/work_orders/${edit.wo_id}/tasks_freefields/${wo_task_id}`;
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

/** An upload's outcome as that of any other request. */
function replyOf(outcome: TransferResult | TransferError): Data<UploadedFile> {
  const text = 'response' in outcome ? outcome.response : (outcome.body ?? '');
  const body = replyIn(text) ?? text;
  if ('response' in outcome && typeof body === 'object' && body) return body as Data<UploadedFile>;
  const { http_status = 0, code } = 'response' in outcome ? { http_status: 200 } : outcome;
  // A file that is gone from the device is as much a case for the user as one that the server refuses.
  if (!http_status && code === 1) throw new RequestFailure({ status: 404 });
  throw new RequestFailure({ status: http_status, statusText: `HTTP ${http_status}`, body });
}
