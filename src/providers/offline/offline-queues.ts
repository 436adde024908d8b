import { inject } from '@angular/core';
import { AttachmentProvider } from '../attachment-provider';
import {
  AttachmentEntry,
  FeedbackEntry,
  ReadingEntry,
  sameSubject,
  sameTask,
  StatusEntry,
  TaskResultEntry,
  WoEditEntry,
} from './entries';
import type { NewWorkOrder } from './new-work-order';
import { OfflineQueue } from './offline-queue';

export type OfflineQueues = ReturnType<typeof offlineQueues>;
export type QueueName = keyof OfflineQueues;
/** The queues of work on records that the server has. */
export type EditQueueName = Exclude<QueueName, 'sync_new_wo'>;

export function offlineQueues() {
  const attCtrl = inject(AttachmentProvider);
  return {
    sync_new_wo: new OfflineQueue<NewWorkOrder>('sync_new_wo'),
    sync_status: new OfflineQueue<StatusEntry>('sync_status'),
    sync_task: new OfflineQueue<TaskResultEntry>('sync_task', sameTask),
    sync_feedback: new OfflineQueue<FeedbackEntry>('sync_feedback'),
    sync_reading: new OfflineQueue<ReadingEntry>('sync_reading', sameTask),
    sync_attachment: new OfflineQueue<AttachmentEntry>('sync_attachment', sameFile, ({ file }) =>
      attCtrl.discard(file),
    ),
    sync_fa: new OfflineQueue<WoEditEntry>('sync_fa', sameSubject),
  };
}

function sameFile(a: AttachmentEntry, b: AttachmentEntry): boolean {
  return a.file === b.file && a.target_id === b.target_id;
}
