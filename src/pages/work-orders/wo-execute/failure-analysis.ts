import { FAILURE_LEVELS, FailureLevel } from '../failure/failure-levels';
import type { WorkOrder } from '../work-order';
import type { ExecutionConfig } from './execution-config';

type Rules = Pick<ExecutionConfig, 'fa_to_be_filled' | 'display'>;

/** Whether a repair is explained as far as the site asks for it. */
export function isFailureAnalysisFilled(wo: WorkOrder, { fa_to_be_filled, display }: Rules): boolean {
  if (wo.type_type !== 'CORR') return true;
  return FAILURE_LEVELS.every(({ level, comment }) => {
    if (wo[`${level}_code`]) return true;
    if (fa_to_be_filled === 1) return !display[level];
    return fa_to_be_filled !== 2 || wo[comment] !== '';
  });
}

/** Marks the row of a code that a repair still needs; a comment may stand in for it where the site allows that. */
export function isCodeMissing(
  { level, comment }: FailureLevel,
  wo: WorkOrder,
  { fa_to_be_filled }: Pick<ExecutionConfig, 'fa_to_be_filled'>,
): boolean {
  if (wo.type_type !== 'CORR' || (wo[`${level}_code`] ?? null) !== null) return false;
  return fa_to_be_filled === 1 || (fa_to_be_filled === 2 && wo[comment] === '');
}

export function isCommentMissing(
  { level, comment }: FailureLevel,
  wo: WorkOrder,
  config: Pick<ExecutionConfig, 'fa_to_be_filled' | 'comment'>,
): boolean {
  if (wo.type_type !== 'CORR' || wo[comment]) return false;
  return config.comment[level] === 2 || (config.fa_to_be_filled === 2 && (wo[`${level}_code`] ?? null) === null);
}
