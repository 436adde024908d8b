import { inject, Injectable } from '@angular/core';
import { DialogProvider } from '../dialog-provider';
import { TASK_RESULTS } from '../records/work-order-task';
import { isIn, Waiting } from './entries';
import { Outbox } from './outbox';

/**
 * What wasn't sent because a colleague had changed the same by then. Only the user can tell which of the two counts, so
 * each sync asks.
 */
@Injectable({ providedIn: 'root' })
export class StoppedWork {
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly outbox = inject(Outbox);

  async decide(entries: readonly Waiting[]): Promise<void> {
    const { dialogCtrl, outbox } = this;
    for (const entry of entries) {
      const { queued } = entry;
      if (await dialogCtrl.stdConfirm('CONFIRM', this.question(entry), 'SEND', 'CANCEL')) {
        queued.isStopped = queued.refusal = queued.seen = undefined;
        await outbox.save(queued.queue);
      } else if (
        await dialogCtrl.stdConfirm('CONFIRM', dialogCtrl.text('NEVER_SENT', { count: '1' }), 'CLEAR', 'CANCEL')
      ) {
        await outbox.remove([entry]);
      }
    }
  }

  private question(entry: Waiting): string {
    const { wo_id = '', task_name = '', theirs, seen = [] } = entry.queued;
    const about = `${this.dialogCtrl.text('WORK_ORDER')} ${wo_id} ${task_name}`.trim();
    // The last state that the user has seen is the one that he wants.
    const mine: unknown = JSON.parse(seen.at(-1) ?? '""');
    const values = { theirs: this.shown(entry, theirs), mine: this.shown(entry, mine) };
    return `${about}\n\n${this.dialogCtrl.text('SEND_OVER_CHANGE', values)}`;
  }

  /** A part of the work order, as it is compared. */
  private shown(entry: Waiting, state: unknown): string {
    const parts = [state].flat().filter((part) => part !== '' && part != null);
    if (isIn(entry, 'sync_task')) parts[0] = this.dialogCtrl.text(TASK_RESULTS[Number(parts[0])]?.key ?? '');
    // The status beside a signature says nothing.
    if (isIn(entry, 'sync_fa') && entry.type === 2) parts.shift();
    return parts.join(', ') || '–';
  }
}
