import { sameValue } from '../../../providers/same-value';
import { isDone } from '../tasks/task-result';
import { ON_GOING } from '../work-order-status';
import type { WorkOrderExecution } from './execution';
import { isFailureAnalysisFilled } from './failure-analysis';
import { emptyBeforeStart, isFieldRequired } from './required-fields';
import { hasHours } from './worked-hours';

/** What keeps a work order from its next step: the alert that says so, and when it does. */
export interface Obstacle {
  text: string;
  button: 'OK' | 'CLOSE';
  stands(execution: WorkOrderExecution): boolean;
  /** The labels of what is missing: the site may hide the field itself. */
  missing?(execution: WorkOrderExecution): string[];
}

const obstacle = (text: string, stands: Obstacle['stands'], button: Obstacle['button'] = 'CLOSE'): Obstacle => ({
  text,
  button,
  stands,
});

export const proceduresOpen = obstacle(
  'SOP_NOT_FINISHED',
  ({ wo, sop_wos }) => !!wo.asset_sop_id && sop_wos.some(({ rate }) => Number(rate) !== 100),
  'OK',
);

export const photoMissing = obstacle(
  'PHOTO_OF_SITE_MISSING',
  ({ wo, config, attachments }) => config.config_97.includes(wo.type_code) && !attachments.length,
  'OK',
);

export const fieldsEmpty: Obstacle = {
  ...obstacle(
    'WO_P.DIALOG.CANNOT_START_FREEFIELDS',
    ({ wo, freefields }) => emptyBeforeStart(freefields, wo).length > 0,
    'OK',
  ),
  missing: ({ wo, freefields }) => emptyBeforeStart(freefields, wo).map(({ description }) => description),
};

export const nobodyWorked = obstacle(
  'NO_EMPLOYEE_FILLED',
  ({ config, employees }) => config.config_35 && !employees.some(hasHours),
);

export const notStarted = obstacle('WO_NOT_STARTED', ({ wo }) => wo.wo_status < ON_GOING);

export const failureUnexplained = obstacle(
  'FAILURE_ANALYSIS_NOT_FILLED',
  ({ wo, config }) => !isFailureAnalysisFilled(wo, config),
);

export const tasksOpen = obstacle(
  'TASKS_NOT_FILLED',
  ({ wo, config, tasks }) => wo.type_type === 'PREV' && config.tasks_to_be_filled && !tasks.every(isDone),
);

export const permitOpen = obstacle('NOT_AUTHORIZED_YET', ({ nb_permit_open }) => nb_permit_open > 0);

export const permitMissing = obstacle(
  'NOT_AUTHORIZED_YET',
  ({ wo, nb_permit_finished }) => sameValue(wo.asset_authorisation_required, 3) && !nb_permit_finished,
);

export const signatureMissing = obstacle(
  'NOT_AUTHORIZED_YET',
  ({ wo, wo_authorized }) => sameValue(wo.asset_authorisation_required, 2) && !wo_authorized,
);

export const feedbackMissing = obstacle(
  'PLEASE_INPUT_FEEDBACK_CM',
  ({ wo, config, newFeedback }) =>
    config.should_feedback_cm && wo.type_type === 'CORR' && !wo.wo_feedback && !newFeedback,
);

export const downtimeMissing = obstacle(
  'PLEASE_FILL_DOWNTIME',
  ({ wo, config }) => isFieldRequired('wo_downtime', wo, config) && !wo.wo_downtime,
);

export const lossesMissing = obstacle(
  'PLEASE_FILL_PROD_LOSSES',
  ({ wo, config }) => isFieldRequired('wo_prod_losses', wo, config) && !wo.wo_prod_losses,
);
