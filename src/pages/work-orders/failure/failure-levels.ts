import type { PageName } from '../../../providers/navigation/pages';

/**
 * The levels of the failure analysis, each with a code, a comment beside it, and the picker that offers the codes. A
 * work order that is only being created holds the code's id in `newId`.
 */
export const FAILURE_LEVELS = [
  {
    level: 'fm',
    label: 'FAILURE_MODE',
    commentLabel: 'WO_P.FAILURE_MODE_COMMENTS',
    comment: 'wo_failure_mode_comment',
    picker: 'ModalFailureModePage',
    narrowedBy: 'asset_code',
    newId: 'wo_failure_mode_id',
  },
  {
    level: 'fmec',
    label: 'FAILURE_MECHANISM',
    commentLabel: 'WO_P.FAILURE_MECHANISM_COMMENTS',
    comment: 'wo_failure_mechanism_comment',
    picker: 'ModalFailureMechanismPage',
    narrowedBy: 'fm_code',
    newId: 'wo_failure_mechanism_subdivision_id',
  },
  {
    level: 'fc',
    label: 'FAILURE_CAUSE',
    commentLabel: 'WO_P.FAILURE_CAUSE_COMMENTS',
    comment: 'wo_failure_cause_comment',
    picker: 'ModalFailureCausePage',
    narrowedBy: 'fmec_code',
    newId: 'wo_failure_cause_subdivision_id',
  },
  {
    level: 'ma',
    label: 'SOLUTION_MA',
    commentLabel: 'WO_P.SOLUTION_MA_COMMENTS',
    comment: 'wo_maintenance_activity_comment',
    picker: 'ModalMaintenanceActivityPage',
    narrowedBy: 'fc_code',
    newId: 'wo_maintenance_activity_id',
  },
] as const satisfies { picker: PageName; [member: string]: string }[];

export type FailureLevel = (typeof FAILURE_LEVELS)[number];

/** The code chosen one level before narrows what a picker offers. */
export type FailureParams = Partial<Record<FailureLevel['narrowedBy'], string | null>>;

/** What a picker of failure codes closes with; cleared, it has no code. */
export interface FailureCodePick {
  id: number | '';
  code: string | null;
  name: string | null;
}
