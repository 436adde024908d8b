import { inject, Injectable } from '@angular/core';
import { DialogProvider } from '../dialog-provider';
import { statusOf } from '../records/statuses';
import { TASK_RESULTS } from '../records/work-order-task';
import { AuthProvider } from '../session/auth-provider';
import { EmployeeField, isIn, Waiting } from './entries';
import { Outbox } from './outbox';

const TIMES: Partial<Record<EmployeeField, string>> = {
  wo_allocated_time: 'ALLOCATED_TIME',
  wo_allocated_hour: 'ALLOCATED_HOURS',
  wo_worked_time: 'WORKED_TIME',
  wo_worked_hour: 'WORKED_HOURS',
};

/**
 * What wasn't sent because a colleague had changed the same by then. Only the user can tell which of the two counts, so
 * each sync asks.
 */
@Injectable({ providedIn: 'root' })
export class StoppedWork {
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly outbox = inject(Outbox);
  private readonly auth = inject(AuthProvider);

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
    const { wo_id = '', theirs, seen = [] } = entry.queued;
    const about = `${this.dialogCtrl.text('WORK_ORDER')} ${wo_id} ${this.subject(entry)}`.trim();
    // The last state that the user has seen is the one that he wants.
    const mine: unknown = JSON.parse(seen.at(-1) ?? '""');
    const values = { theirs: this.shown(entry, theirs), mine: this.shown(entry, mine) };
    return `${about}\n\n${this.dialogCtrl.text('SEND_OVER_CHANGE', values)}`;
  }

  private subject(entry: Waiting): string {
    if (isIn(entry, 'sync_fa')) {
      if (entry.type === 'employee') return entry.data.employee_name ?? '';
      if (entry.type === 1 || entry.type === 2) return this.dialogCtrl.text('SIGNATURE');
    }
    return entry.queued.task_name ?? '';
  }

  /** A part of the work order, as it is compared. */
  private shown(entry: Waiting, state: unknown): string {
    let parts = [state].flat();
    if (isIn(entry, 'sync_status')) {
      parts = parts.map((status) => this.dialogCtrl.text(statusOf('work_order', Number(status))?.key ?? ''));
    }
    if (isIn(entry, 'sync_task')) parts[0] = this.dialogCtrl.text(TASK_RESULTS[Number(parts[0])]?.key ?? '');
    if (isIn(entry, 'sync_fa')) {
      if (entry.type === 'employee') parts = parts.map((part, at) => this.time(entry.changed?.[at], part));
      // The status beside a signature says nothing, nor does the name of the field that was chosen.
      else if (entry.type !== 1) parts.shift();
    }
    return parts.filter((part) => part !== '' && part != null).join(', ') || '–';
  }

  private time(field: EmployeeField | undefined, value: unknown): string {
    const label = field && TIMES[field];
    if (!label || !value) return '';
    const time = field.endsWith('_time') ? this.auth.convertTime(String(value)) : String(value);
    return `${this.dialogCtrl.text(label)}: ${time}`;
  }
}
