import type { Attachment, AttachmentPage, AttachmentUpload } from '../attachment';
import { sameValue } from '../same-value';

/*
 * What the queues hold. The edits travel to the server as they are kept, hence the short names.
 */

type Id = number | string;

/** A task's result. */
export interface TaskResultEntry {
  /** The task. */
  i: Id;
  /** The remark. */
  r: string;
  /** The result code. */
  c: number;
  t: string;
}

/** The value of a parameter that a task asked for. */
export interface ReadingEntry {
  /** The task. */
  i: Id;
  v: Id;
  /** The parameter's code. */
  p: string;
  t: string;
  synced: false;
}

export interface FeedbackEntry {
  /** The work order. */
  w: Id;
  f: string;
  t: string;
}

export interface StatusEntry {
  /** The work order. */
  w: Id;
  /** The new status. */
  s: number;
  t: string;
}

/** A captured file, with what a list shows of it. */
export type AttachmentEntry = Omit<AttachmentUpload, 'loading'> & Pick<Attachment, 'name' | 'ext'>;

/** What an employee line holds when it is written; pages may add what they show. */
export interface EmployeeLineEdit {
  /** Null until the server has the line. */
  wo_employee_id?: Id | null;
  /** Names a line that was made without network, in milliseconds. */
  timestamp?: number;
  employee_id?: Id;
  employee_code?: string;
  employee_name?: string;
  wo_employee_speciality_id?: Id | null;
  speciality_id?: Id | null;
  wo_allocated_time?: string | number | null;
  wo_allocated_hour?: string | null;
  wo_worked_time?: string | number | null;
  wo_worked_hour?: string | null;
}

/** A signature: 1 authorizes the work, 2 accepts it. */
export interface SignatureEntry {
  type: 1 | 2;
  data_URI: string;
  wo_id: Id;
  asset_id: Id;
}

/** A field of a work order, or a code of its failure analysis. `shows` are the texts that change with it. */
export type FieldEntry = { wo_id: Id; shows?: Record<string, unknown> } & (
  | { type: 'fa'; data: Partial<Record<'fm_id' | 'fmec_id' | 'fc_id' | 'ma_id', Id>> }
  | { type: 'patch'; data: { field: string; value: unknown } }
);

/** Any other edit of a work order. */
export type WoEditEntry =
  | SignatureEntry
  | FieldEntry
  | { type: 'employee'; wo_id: Id; data: EmployeeLineEdit }
  | { type: 'wo_task_result'; wo_id: Id; data: { wo_task_id: Id; wo_task_result: string } };

export function attachmentEntry(
  { name, ext, source }: Attachment,
  page: AttachmentPage,
  target_id: Id,
): AttachmentEntry {
  return { file: name, page, target_id, source, ext, name };
}

export function sameTask(a: { i: Id }, b: { i: Id }): boolean {
  return sameValue(a.i, b.i);
}

/** Whether two edits set the same thing, so that only the later one counts. */
export function sameSubject(a: WoEditEntry, b: WoEditEntry): boolean {
  return a.type === b.type && sameValue(a.wo_id, b.wo_id) && sameValue(subject(a), subject(b));
}

function subject(edit: WoEditEntry): Id | null | undefined {
  switch (edit.type) {
    case 'employee':
      return edit.data.timestamp ?? edit.data.wo_employee_id;
    case 'fa':
      return Object.keys(edit.data)[0];
    case 'patch':
      return edit.data.field;
    case 'wo_task_result':
      return edit.data.wo_task_id;
    default:
      return edit.type;
  }
}
