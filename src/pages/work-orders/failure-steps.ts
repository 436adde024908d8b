import type { NewWorkOrder } from '../../providers/offline/new-work-order';
import type { PageName } from '../../providers/navigation/page-name';

/** What a picker of failure codes closes with; cleared, it has no code. */
interface FailureCodePick {
  id: number | '';
  code: string | null;
  name: string | null;
}

interface FailureStep {
  label: string;
  picker: PageName;
  id: keyof NewWorkOrder;
  code: 'fm_code' | 'fmec_code' | 'fc_code' | 'ma_code';
  name: 'fm_name' | 'fmec_name' | 'fc_name' | 'ma_name';
}

/** How a new work order tells what failed, how, why, and what was done about it. */
export const FAILURE_STEPS: FailureStep[] = [
  {
    label: 'FAILURE_MODE',
    picker: 'ModalFailureModePage',
    id: 'wo_failure_mode_id',
    code: 'fm_code',
    name: 'fm_name',
  },
  {
    label: 'FAILURE_MECHANISM',
    picker: 'ModalFailureMechanismPage',
    id: 'wo_failure_mechanism_subdivision_id',
    code: 'fmec_code',
    name: 'fmec_name',
  },
  {
    label: 'FAILURE_CAUSE',
    picker: 'ModalFailureCausePage',
    id: 'wo_failure_cause_subdivision_id',
    code: 'fc_code',
    name: 'fc_name',
  },
  {
    label: 'SOLUTION_MA',
    picker: 'ModalMaintenanceActivityPage',
    id: 'wo_maintenance_activity_id',
    code: 'ma_code',
    name: 'ma_name',
  },
];

export function setFailureCode(wo: NewWorkOrder, step: FailureStep, { id, code, name }: FailureCodePick): void {
  Object.assign(wo, { [step.id]: id, [step.code]: code ?? '', [step.name]: name ?? '' });
}
