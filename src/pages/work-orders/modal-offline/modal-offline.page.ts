import { JsonPipe } from '@angular/common';
import { Component, inject } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { SyncProgress } from '../../../components/sync-progress/sync-progress';
import { NetworkState } from '../../../platform/network-state';
import { DialogProvider } from '../../../providers/dialog-provider';
import type { EditQueueName } from '../../../providers/offline/entries';
import { serverTime } from '../../../providers/server/server-time';
import { ServiceUrlProvider } from '../../../providers/server/service-url-provider';
import { TaskProvider } from '../../../providers/offline/task-provider';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalOfflinePage: Opening;
  }
}

interface Row {
  label: string;
  queue: EditQueueName;
}

/** What waits for the server, queue by queue: for when a single entry keeps the whole from being done. */
@Component({
  selector: 'page-modal-offline',
  imports: [SCREEN_PARTS, IonBadge, JsonPipe, SyncProgress],
  templateUrl: './modal-offline.page.html',
  styleUrl: './modal-offline.page.css',
})
export class ModalOfflinePage {
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly network = inject(NetworkState);
  protected readonly serviceURL = inject(ServiceUrlProvider);
  protected readonly taskCtrl = inject(TaskProvider);

  readonly rows: Row[] = [
    { label: 'STATUS', queue: 'sync_status' },
    { label: 'TASKS', queue: 'sync_task' },
    { label: 'READING', queue: 'sync_reading' },
    { label: 'FEEDBACK', queue: 'sync_feedback' },
    { label: 'ATTACHMENTS', queue: 'sync_attachment' },
    { label: 'FAILURE_ANALYSIS', queue: 'sync_fa' },
  ];

  /** What the last action received, and when it started. */
  log: unknown;
  date_time = '';
  network_type = '';

  constructor() {
    void this.readNetwork();
  }

  /** Why the server didn't take some of the entries. */
  refusals({ queue }: Row): string[] {
    const reasons = this.taskCtrl[queue].entries.map(({ queued }) => queued.refusal ?? '');
    return [...new Set(reasons)].filter(Boolean);
  }

  async sync({ queue }: Row): Promise<void> {
    this.log = undefined;
    this.date_time = serverTime();
    void this.readNetwork();
    this.log = await this.taskCtrl.syncQueue(queue);
  }

  async clear({ queue }: Row): Promise<void> {
    const lost = this.dialogCtrl.text('NEVER_SENT', { count: String(this.taskCtrl[queue].length) });
    if (!(await this.dialogCtrl.stdConfirm('CONFIRM', lost, 'CLEAR', 'CANCEL'))) return;
    await this.taskCtrl[queue].clear();
  }

  private async readNetwork(): Promise<void> {
    this.network_type = await this.network.type();
  }
}
