import type { WorkOrder } from '../work-order';
import type { ExecutionConfig } from './execution-config';

/** The levels of the failure analysis, each with a comment beside its code. */
export const FAILURE_LEVELS = [
  { level: 'fm', commentLabel: 'WO_P.FAILURE_MODE_COMMENTS', comment: 'wo_failure_mode_comment' },
  { level: 'fmec', commentLabel: 'WO_P.FAILURE_MECHANISM_COMMENTS', comment: 'wo_failure_mechanism_comment' },
  { level: 'fc', commentLabel: 'WO_P.FAILURE_CAUSE_COMMENTS', comment: 'wo_failure_cause_comment' },
  { level: 'ma', commentLabel: 'WO_P.SOLUTION_MA_COMMENTS', comment: 'wo_maintenance_activity_comment' },
] as const;

/** Whether a repair is explained as far as the site asks for it. */
export function isFailureAnalysisFilled(
  wo: WorkOrder,
  { fa_to_be_filled, display }: Pick<ExecutionConfig, 'fa_to_be_filled' | 'display'>,
): boolean {
  if (wo.type_type !== 'CORR') return true;
  return FAILURE_LEVELS.every(({ level, comment }) => {
    if (wo[`${level}_code`]) return true;
    if (fa_to_be_filled === 1) return !display[level];
    return fa_to_be_filled !== 2 || wo[comment] !== '';
  });
}
