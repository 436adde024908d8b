import dayjs from 'dayjs';
import { typedHtml } from '../records/typed-text';
import { serverTime } from '../server/server-time';
import type { EditQueueName, Entries, Id, Queued } from './entries';
import { feedbackTexts } from './feedback-entry';

/** A file taken for a record that the server doesn't have yet. */
interface LocalAttachment {
  name: string;
  ext: string;
  /** Of a photo: 1 the camera, 0 the photo library. */
  source?: number;
}

/** What the server is told of a new work order. */
export interface WorkOrderCreation {
  asset_code: string;
  wo_previous_wo_id: number;
  wo_project_id: number;
  wo_name: string;
  wo_type_id: number | null;
  wo_priority_id: number | null;
  wo_speciality_id: number | null;
  wo_responsible_id: number | null;
  wo_failure_time: string;
  wo_schedule_time: string;
  wo_target_time: string;
  wo_failure_mode_id: number | string | null;
  /** When it was begun, in milliseconds: by this the server knows a work order that it is sent twice. */
  timestamp: number;
  wo_description?: string;
  wo_impact_function?: string;
}

/**
 * A work order on the creation screen. One that was created without network waits in the queue, where the work on
 * it may go on: the second half holds what was done, and the names of what was picked.
 */
export interface NewWorkOrder extends WorkOrderCreation {
  attachments: LocalAttachment[];
  wo_feedback: string;
  wo_asset_name?: string;
  wo_responsible?: string;
  type_code?: string;
  type_name?: string;
  priority_code?: string;
  priority_name?: string;
  speciality_code?: string;
  speciality_name?: string;
  fm_code?: string;
  fm_name?: string;
  fmec_code?: string;
  fmec_name?: string;
  fc_code?: string;
  fc_name?: string;
  ma_code?: string;
  ma_name?: string;
  wo_failure_mechanism_subdivision_id?: number | string;
  wo_failure_cause_subdivision_id?: number | string;
  wo_maintenance_activity_id?: number | string;
  wo_status?: number;
  wo_start_time?: string;
  wo_last_start_time?: string;
  wo_finish_time?: string;
  wo_worked_time?: string;
  wo_worked_hour?: string;
  wo_downtime?: string;
  wo_prod_losses?: string;
  /** The acceptance signature as a PNG data URL. */
  authorisationImage?: string;
}

/** A description that was never typed, and an impact that the form doesn't ask for, are left out. */
export function creationOf(wo: NewWorkOrder, asksImpact: boolean): WorkOrderCreation {
  return {
    asset_code: wo.asset_code,
    wo_previous_wo_id: wo.wo_previous_wo_id,
    wo_project_id: wo.wo_project_id,
    wo_name: wo.wo_name,
    wo_type_id: wo.wo_type_id,
    wo_priority_id: wo.wo_priority_id,
    wo_speciality_id: wo.wo_speciality_id,
    wo_responsible_id: wo.wo_responsible_id,
    wo_failure_time: wo.wo_failure_time,
    wo_schedule_time: wo.wo_schedule_time,
    wo_target_time: wo.wo_target_time,
    wo_failure_mode_id: wo.wo_failure_mode_id,
    timestamp: wo.timestamp,
    ...(wo.wo_description !== undefined && { wo_description: wo.wo_description }),
    ...(asksImpact && { wo_impact_function: wo.wo_impact_function ?? '' }),
  };
}

/** Forms hold the wall clock alone, and what was typed; the server gets each day's offset, and HTML. */
export function travelling<Creation extends WorkOrderCreation>(wo: Creation): Creation {
  const offset = (time: string) => time && dayjs(time).format();
  return {
    ...wo,
    wo_failure_time: offset(wo.wo_failure_time),
    wo_schedule_time: offset(wo.wo_schedule_time),
    wo_target_time: offset(wo.wo_target_time),
    ...(wo.wo_description !== undefined && { wo_description: typedHtml(wo.wo_description) }),
  };
}

/** An entry and its queue. */
type NewEntry = { [Name in EditQueueName]: readonly [Name, Entries[Name]] }[EditQueueName];

const CODES = {
  fm: 'wo_failure_mode_id',
  fmec: 'wo_failure_mechanism_subdivision_id',
  fc: 'wo_failure_cause_subdivision_id',
  ma: 'wo_maintenance_activity_id',
} as const;

/**
 * What the server has to be told of a new work order beside its creation: hours and signature, which that doesn't hold,
 * and what was done since it was first sent. The server may know it from then, and look at nothing but its timestamp.
 */
export function workSince(wo: Queued<NewWorkOrder>, wo_id: Id, employee_id: number): NewEntry[] {
  const { sent = wo } = wo.queued;
  const work: NewEntry[] = [];
  const isNew = (name: keyof NewWorkOrder) => (wo[name] ?? '') !== (sent[name] ?? '');

  if (isNew('wo_status')) {
    const t = (wo.wo_last_start_time || wo.wo_start_time || serverTime()).slice(0, 16);
    work.push(['sync_status', { w: wo_id, s: wo.wo_status!, t }]);
  }
  for (const { text, time } of feedbackTexts(wo.wo_feedback.slice(sent.wo_feedback.length))) {
    work.push(['sync_feedback', { w: wo_id, f: text, t: time }]);
  }
  for (const field of ['asset_code', 'wo_downtime', 'wo_prod_losses', 'wo_impact_function'] as const) {
    if (isNew(field)) work.push(['sync_fa', { type: 'patch', wo_id, data: { field, value: wo[field] } }]);
  }
  for (const [level, name] of Object.entries(CODES) as [keyof typeof CODES, (typeof CODES)[keyof typeof CODES]][]) {
    if (isNew(name)) work.push(['sync_fa', { type: 'fa', wo_id, data: { [`${level}_id`]: wo[name] ?? '' } }]);
  }
  const { authorisationImage, wo_worked_time = '', wo_worked_hour = '', wo_speciality_id, timestamp } = wo;
  if (wo_worked_time || wo_worked_hour) {
    const line = { wo_worked_time, wo_worked_hour, employee_id, wo_employee_speciality_id: wo_speciality_id };
    work.push(['sync_fa', { type: 'employee', wo_id, data: { ...line, timestamp: Number(timestamp) } }]);
  }
  if (authorisationImage) work.push(['sync_fa', { type: 2, data_URI: authorisationImage, wo_id, asset_id: 0 }]);
  return work;
}
