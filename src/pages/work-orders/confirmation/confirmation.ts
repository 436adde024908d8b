import { timesWritten } from '../../../providers/offline/feedback-entry';
import { sameValue } from '../../../providers/same-value';
import type { WorkOrder } from '../work-order';

/** How well the work was done, from best to worst: in the words for repairs, and for all other work. */
export const CONFIRMATION_LEVELS = [
  {
    level: '3',
    icon: 'happy',
    color: 'success',
    repair: 'FAILURE_COMPLETELY_REPAIRED',
    work: 'WORK_ORDER_FULLY_EXECUTED',
  },
  {
    level: '2',
    icon: 'neutral',
    color: 'warning',
    repair: 'FAILURE_NOT_COMPLETELY_FIXED',
    work: 'WORK_ORDER_PARTIALLY_EXECUTED',
  },
  { level: '1', icon: 'sad', color: 'danger', repair: 'FAILURE_NOT_FIXED', work: 'WORK_ORDER_NOT_EXECUTED' },
] as const;

/** The answer to the question how well the work was done. */
export interface Verdict {
  /** One of the levels, "" while none is chosen. */
  wo_confirmation: string;
  /** Absent when nothing was typed. */
  wo_feedback?: string;
}

/** Whoever confirms or closes a work order does it by how the work stands, and what others have said of it. */
export function verdictOf({ wo }: { wo: Judged }): number[] {
  return [Number(wo.wo_status), Number(wo.wo_confirmation)];
}

/** Whether the verdict, whose first try had no answer, has been taken since. */
export function hasTaken({ wo_confirmation, wo_feedback }: Verdict, now: Given, before: Given): boolean {
  if (!sameValue(now.wo_confirmation, wo_confirmation)) return false;
  // The same may have been said of the work before.
  if (!wo_feedback) return String(verdictOf({ wo: now })) !== String(verdictOf({ wo: before }));
  return timesWritten(wo_feedback, now.wo_feedback) > timesWritten(wo_feedback, before.wo_feedback);
}

type Judged = Pick<WorkOrder, 'wo_confirmation'> & { wo_status: number | null };
type Given = Judged & Pick<WorkOrder, 'wo_feedback'>;

/** The site on which each confirmation is signed: several at once can't be. */
export const SIGNING_SITE = '00128';
