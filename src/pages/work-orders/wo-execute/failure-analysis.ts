import type { PageName } from '../../../providers/navigation/page-name';
import type { WorkOrder } from '../work-order';
import type { ExecutionConfig } from './execution-config';

/** The levels of the failure analysis, each with a code, a comment beside it, and the picker that offers the codes. */
export const FAILURE_LEVELS = [
  {
    level: 'fm',
    label: 'FAILURE_MODE',
    commentLabel: 'WO_P.FAILURE_MODE_COMMENTS',
    comment: 'wo_failure_mode_comment',
    picker: 'ModalFailureModePage',
    narrowedBy: 'asset_code',
  },
  {
    level: 'fmec',
    label: 'FAILURE_MECHANISM',
    commentLabel: 'WO_P.FAILURE_MECHANISM_COMMENTS',
    comment: 'wo_failure_mechanism_comment',
    picker: 'ModalFailureMechanismPage',
    narrowedBy: 'fm_code',
  },
  {
    level: 'fc',
    label: 'FAILURE_CAUSE',
    commentLabel: 'WO_P.FAILURE_CAUSE_COMMENTS',
    comment: 'wo_failure_cause_comment',
    picker: 'ModalFailureCausePage',
    narrowedBy: 'fmec_code',
  },
  {
    level: 'ma',
    label: 'SOLUTION_MA',
    commentLabel: 'WO_P.SOLUTION_MA_COMMENTS',
    comment: 'wo_maintenance_activity_comment',
    picker: 'ModalMaintenanceActivityPage',
    narrowedBy: 'fc_code',
  },
] as const satisfies { picker: PageName; [member: string]: string }[];

export type FailureLevel = (typeof FAILURE_LEVELS)[number];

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
  if (wo.type_type !== 'CORR' || wo[`${level}_code`] !== null) return false;
  return fa_to_be_filled === 1 || (fa_to_be_filled === 2 && wo[comment] === '');
}

export function isCommentMissing(
  { level, comment }: FailureLevel,
  wo: WorkOrder,
  config: Pick<ExecutionConfig, 'fa_to_be_filled' | 'comment'>,
): boolean {
  if (wo.type_type !== 'CORR' || wo[comment]) return false;
  return config.comment[level] === 2 || (config.fa_to_be_filled === 2 && wo[`${level}_code`] === null);
}
