import type { Attachment } from '../records/attachment';
import type { Data, Written } from '../server/eam-server';
import { sameContent } from '../same-content';
import { sameValue } from '../same-value';
import { isNoTime, serverTime, toLocalIso } from '../server/server-time';
import type { TaskGroup, WoTask } from '../records/work-order-task';
import {
  EmployeeField,
  EmployeeLineEdit,
  Entries,
  Id,
  isIn,
  LineEdit,
  Queued,
  shownResult,
  Waiting,
  WoEditEntry,
} from './entries';
import { feedbackEntry, feedbackTexts } from './feedback-entry';

const ON_GOING = 5;
export const FINISHED = 6;

export interface SignatureRecord {
  /** Who signed; "" while nobody has. */
  uploader: string;
  time: string;
  /** PNG data URL. */
  base64: string;
}

/** Of a work order what entries can change. */
export interface WorkOrderRecords {
  wo: {
    wo_id: number;
    wo_status: number;
    wo_feedback: string;
    wo_start_time: string | number;
    [field: string]: unknown;
  };
  tasks: TaskGroup[];
  attachments: Attachment[];
  employees: EmployeeLineEdit[];
  authorization: SignatureRecord;
  acceptance: SignatureRecord;
}

/** When records were as the server has them. */
export interface ReadAt {
  current?: number;
}

/**
 * Shows what was done in the records as the server had them: with the server's reply for good, without it because the
 * entry waits. New lines and files without an id are no part of the records yet. When an answer was lost, the records
 * may hold already what is sent again.
 */
export function layEntry(records: WorkOrderRecords & ReadAt, entry: Waiting, reply?: unknown): void {
  const { wo, attachments } = records;
  const { by, at } = entry.queued;
  if (isIn(entry, 'sync_status')) {
    setStatus(wo, entry.s);
    if (reply && entry.s === ON_GOING) {
      const { updated = entry.t } = (reply as Partial<Data<Written>>).data ?? {};
      wo[isNoTime(wo.wo_start_time) ? 'wo_start_time' : 'wo_last_start_time'] = updated;
    }
  } else if (isIn(entry, 'sync_feedback')) {
    const feedback = feedbackOf(entry);
    // The same may have been written before.
    const isNew = at >= (records.current ?? Infinity) || !holdsFeedback(wo.wo_feedback, feedback);
    if (isNew) wo.wo_feedback += feedbackEntry(...feedback);
  } else if (isIn(entry, 'sync_task')) {
    setTask(records, entry.i, shownResult(entry));
  } else if (isIn(entry, 'sync_reading')) setTask(records, entry.i, { reading: entry.v });
  else if (isIn(entry, 'sync_attachment') && reply) {
    const file = reply as Attachment;
    if (!attachments.some(({ id }) => sameValue(id, file.id))) attachments.push(file);
  } else if (isIn(entry, 'sync_fa')) {
    const signature = { uploader: by ? `${by.code} ${by.name}` : '', time: serverTime(new Date(at)) };
    layEdit(records, entry, signature, reply ? ((reply as Partial<Data<Written>>).data ?? {}) : undefined);
  }
}

function layEdit(
  records: WorkOrderRecords,
  edit: Queued<WoEditEntry>,
  { uploader, time }: Omit<SignatureRecord, 'base64'>,
  reply?: Written,
): void {
  const { wo, employees } = records;
  switch (edit.type) {
    case 'wo_task_result':
      return setTask(records, edit.data.wo_task_id, { wo_task_result: edit.data.wo_task_result });
    case 'employee': {
      const { timestamp, ...line } = edit.data;
      // The server keeps no seconds.
      if (reply) line.wo_worked_hour = line.wo_worked_hour?.replace(/^(\d+:\d\d):\d\d$/, '$1') ?? null;
      const wo_employee_id = line.wo_employee_id || reply?.id;
      const changes = edit.changed ? pick(line, edit.changed) : line;
      const known = employees.find((other) => sameValue(other.wo_employee_id, wo_employee_id));
      if (known) Object.assign(known, changes);
      else if (wo_employee_id) employees.push({ ...line, wo_employee_id });
      return;
    }
    case 'patch':
      wo[edit.data.field] = edit.data.value;
      return void Object.assign(wo, edit.shows);
    case 'fa':
      return void Object.assign(wo, edit.shows);
    default:
      if (edit.type === 2) setStatus(wo, FINISHED);
      records[edit.type === 1 ? 'authorization' : 'acceptance'] = {
        uploader: reply?.employee ?? uploader,
        time: reply?.updated ?? time,
        base64: edit.data_URI,
      };
  }
}

/**
 * What the user has decided by when he made the entry: that has to be as he saw it. Fields are typed, each for itself;
 * feedback and files are only added.
 */
export function decidedBy(entry: Waiting): ((records: WorkOrderRecords) => unknown) | undefined {
  if (isIn(entry, 'sync_status')) return ({ wo }) => Number(wo.wo_status);
  if (isIn(entry, 'sync_task')) {
    return ({ tasks }) => {
      const task = taskOf(tasks, entry.i);
      return task && [Number(task.task_result_code), task.wo_task_remark?.trim() ?? ''];
    };
  }
  if (isIn(entry, 'sync_reading')) return ({ tasks }) => String(taskOf(tasks, entry.i)?.reading ?? '');
  if (!isIn(entry, 'sync_fa')) return undefined;
  switch (entry.type) {
    case 'wo_task_result':
      return ({ tasks }) => {
        const task = taskOf(tasks, entry.data.wo_task_id);
        const field = task?.wo_task_result ?? '';
        return [field, task?.[field] ?? ''];
      };
    case 'employee':
      return entry.changed && (({ employees }) => timesOf(employees.find(isSameLine(entry.data)), entry.changed!));
    case 1:
      return ({ authorization }) => authorization.uploader;
    case 2:
      return ({ wo, acceptance }) => [
        Number(wo.wo_status),
        Number(wo.wo_status) >= FINISHED ? acceptance.uploader : '',
      ];
    default:
      return undefined;
  }
}

/** Whether the server still has what the user has decided about; otherwise the entry notes what it has. */
export function isAsSeen(records: WorkOrderRecords, entry: Waiting): boolean {
  const { queued } = entry;
  const now = decidedBy(entry)?.(records);
  if (!queued.seen || queued.seen.includes(JSON.stringify(now))) return true;
  queued.theirs = now;
  return false;
}

/** The line as it is sent: what the user has changed, over the line as the server has it by now. */
export function lineToSend(
  { data, changed }: Pick<LineEdit, 'data' | 'changed'>,
  employees: EmployeeLineEdit[] = [],
): EmployeeLineEdit {
  const known = employees.find(isSameLine(data));
  if (!changed || !known) return data;
  const line = { ...data, ...known, ...pick(data, changed) };
  return 'speciality_id' in data ? { ...line, speciality_id: line.wo_employee_speciality_id } : line;
}

/** Whether the work order, as the server has it, shows that it has taken an entry which would count twice. */
export function hasTaken(records: WorkOrderRecords, entry: Waiting): boolean {
  if (isIn(entry, 'sync_status')) {
    const status = Number(records.wo.wo_status);
    // Finished work is confirmed and archived by others.
    return entry.s === status || (entry.s === FINISHED && status > FINISHED);
  }
  if (isIn(entry, 'sync_feedback')) return holdsFeedback(records.wo.wo_feedback, feedbackOf(entry));
  return isIn(entry, 'sync_reading') && sameContent({ it: entry.v }, { it: taskOf(records.tasks, entry.i)?.reading });
}

/** Whether the new line may be this one, which the server has: its hours may have been changed since it was sent. */
export function isMadeBy(line: EmployeeLineEdit, { data, queued }: Queued<LineEdit>): boolean {
  return (
    !!queued.before &&
    !queued.before.includes(String(line.wo_employee_id)) &&
    sameValue(line.employee_id, data.employee_id) &&
    minuteOf(line.wo_allocated_time) === minuteOf(data.wo_allocated_time)
  );
}

/** Both sides write times in their own form, and the server keeps no seconds. */
export function minuteOf(time: EmployeeLineEdit['wo_worked_time']): string {
  return toLocalIso(String(time ?? '')).slice(0, 16);
}

export function hoursOf(hours: EmployeeLineEdit['wo_worked_hour']): string {
  return hours?.replace(/^(\d+:\d\d):\d\d$/, '$1') ?? '';
}

function isSameLine({ wo_employee_id }: EmployeeLineEdit): (other: EmployeeLineEdit) => boolean {
  return (other) => sameValue(other.wo_employee_id, wo_employee_id);
}

function timesOf(line: EmployeeLineEdit | undefined, names: EmployeeField[]): unknown {
  return (
    line &&
    names.map((name) => {
      if (name === 'wo_allocated_time' || name === 'wo_worked_time') return minuteOf(line[name]);
      return name === 'wo_allocated_hour' || name === 'wo_worked_hour' ? hoursOf(line[name]) : '';
    })
  );
}

function pick(line: EmployeeLineEdit, names: EmployeeField[]): EmployeeLineEdit {
  return Object.fromEntries(names.map((name) => [name, line[name]]));
}

/** Its author, time and text. */
function feedbackOf({ queued, t, f }: Queued<Entries['sync_feedback']>): [string, string, string] {
  return [queued.by?.name ?? '', t.slice(0, 16), f];
}

function holdsFeedback(feedback: string, sought: readonly [author: string, time: string, text: string]): boolean {
  return feedbackTexts(feedback).some(({ author, time, text }) => String([author, time, text]) === String(sought));
}

/** Somebody may have finished the work meanwhile. */
function setStatus(wo: WorkOrderRecords['wo'], status: number): void {
  if (Number(wo.wo_status) < FINISHED) wo.wo_status = status;
}

function setTask({ tasks }: WorkOrderRecords, id: number | string, changes: Partial<WoTask>): void {
  const task = taskOf(tasks, id);
  if (task) Object.assign(task, changes);
}

export function taskOf(tasks: TaskGroup[], id: Id): WoTask | undefined {
  return tasks.flatMap(({ asset_task }) => asset_task).find(({ wo_task_id }) => sameValue(wo_task_id, id));
}
