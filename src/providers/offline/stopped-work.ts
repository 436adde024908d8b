import { inject, Injectable } from '@angular/core';
import { DialogProvider } from '../dialog-provider';
import { isIn, Waiting } from './entries';
import { Outbox } from './outbox';

/**
 * What somebody typed or signed, and what wasn't sent because a colleague had changed the same by then. Only the user
 * can tell which of the two counts, so each sync asks.
 */
@Injectable({ providedIn: 'root' })
export class StoppedWork {
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly outbox = inject(Outbox);

  async decide(entries: readonly Waiting[]): Promise<void> {
    const { dialogCtrl, outbox } = this;
    for (const entry of entries.filter(({ queued }) => queued.isStopped)) {
      const text = [this.describe(entry), dialogCtrl.text('SEND_OVER_CHANGE')].join('\n\n');
      if (await dialogCtrl.stdConfirm('CONFIRM', text, 'SEND', 'CANCEL')) {
        entry.queued.isStopped = entry.queued.refusal = undefined;
        await outbox.save(entry.queued.queue);
      } else if (
        await dialogCtrl.stdConfirm('CONFIRM', dialogCtrl.text('NEVER_SENT', { count: '1' }), 'CLEAR', 'CANCEL')
      ) {
        await outbox.remove([entry]);
      }
    }
  }

  private describe(entry: Waiting): string {
    const words = [`${this.dialogCtrl.text('WORK_ORDER')} ${entry.queued.wo_id ?? ''}:`];
    if (isIn(entry, 'sync_task')) words.push(entry.r);
    else if (isIn(entry, 'sync_fa') && entry.type === 'employee') {
      const { employee_name = '', wo_worked_hour } = entry.data;
      words.push(employee_name, wo_worked_hour ?? '');
    } else words.push(this.dialogCtrl.text('SIGNATURE'));
    return words.join(' ').trim();
  }
}
