import type { Attachment, AttachmentPage, AttachmentUpload } from '../records/attachment';
import type { WoTask } from '../records/work-order-task';
import { serverTime } from '../server/server-time';
import type { NewWorkOrder } from './new-work-order';

/*
 * What waits for the server. The edits travel as they are kept, hence the short names.
 */

export type Id = number | string;

/** The queues by the names under which the device keeps them, in the order in which they once were sent. */
export interface Entries {
  sync_new_wo: NewWorkOrder;
  sync_status: StatusEntry;
  sync_task: TaskResultEntry;
  sync_feedback: FeedbackEntry;
  sync_reading: ReadingEntry;
  sync_attachment: AttachmentEntry;
  sync_fa: WoEditEntry;
}

export type QueueName = keyof Entries;
/** The queues of work on records that the server has. */
export type EditQueueName = Exclude<QueueName, 'sync_new_wo'>;

export const QUEUES: readonly QueueName[] = [
  'sync_new_wo',
  'sync_status',
  'sync_task',
  'sync_feedback',
  'sync_reading',
  'sync_attachment',
  'sync_fa',
];

/** What is kept beside an entry, and doesn't travel. */
export interface Origin {
  queue: QueueName;
  id: string;
  /** When the user acted, in milliseconds. No two entries of a device share it, so it is their order. */
  at: number;
  /** The only server that the entry may go to. */
  server: string;
  /** Who made it. */
  employee_id?: number;
  by?: { code: string; name: string };
  /** The work order; unset for a task of which an earlier version noted nothing else. */
  wo_id?: Id;
  /** Why the server didn't take it. */
  refusal?: string;
  /** How the work order has shown what the user decided about: as the server had it, and with each of his own steps. */
  seen?: string[];
  /** It wasn't sent over what a colleague has changed since: the user decides. */
  isStopped?: boolean;
  /** What the server has in its place. */
  theirs?: unknown;
  /** Of a task's result, choice or reading. */
  task_name?: string;
  /**
   * It was sent, and nobody knows whether it has arrived. Of a new record: the ids of those that the server had before.
   */
  before?: string[];
  /** Of a new work order: how it stood when it was first sent. Its reply may have been lost. */
  sent?: NewWorkOrder;
}

export type Queued<Entry> = Entry & { queued: Origin };
/** An entry of any queue. */
export type Waiting = Queued<object>;

export function isIn<Name extends QueueName>(entry: Waiting, queue: Name): entry is Queued<Entries[Name]> {
  return entry.queued.queue === queue;
}

/** The entry without what is only kept. */
export function unqueued<Entry extends object>({ queued, ...entry }: Queued<Entry>): Omit<Entry, 'queued'> {
  return entry;
}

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

export function resultOf({ wo_task_id, wo_task_remark, task_result_code }: WoTask): TaskResultEntry {
  return { i: wo_task_id, r: wo_task_remark, c: Number(task_result_code), t: serverTime() };
}

/** What the entry sets in the task's record. */
export function shownResult({ c, r }: TaskResultEntry): Pick<WoTask, 'task_result_code' | 'wo_task_remark'> {
  return { task_result_code: c, wo_task_remark: r };
}

/** The value of a parameter that a task asked for. */
interface ReadingEntry {
  /** The task. */
  i: Id;
  v: Id;
  /** The parameter's code. */
  p: string;
  t: string;
  synced: false;
}

interface FeedbackEntry {
  /** The work order. */
  w: Id;
  f: string;
  t: string;
}

interface StatusEntry {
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
  wo_id?: Id;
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

export type EmployeeField = keyof EmployeeLineEdit;

export interface LineEdit {
  type: 'employee';
  wo_id: Id;
  data: EmployeeLineEdit;
  /** Of a line that the server has: what the user has changed. The rest is sent as the server has it by then. */
  changed?: EmployeeField[];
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
  | LineEdit
  | { type: 'wo_task_result'; wo_id: Id; data: { wo_task_id: Id; wo_task_result: string } };

export function attachmentEntry(
  { name, ext, source }: Attachment,
  page: AttachmentPage,
  target_id: Id,
): AttachmentEntry {
  return { file: name, page, target_id, source, ext, name };
}

/** The work order that an entry names by itself. */
export function workOrderOf(queue: QueueName, entry: Partial<Record<string, unknown>>): Id | undefined {
  const id =
    queue === 'sync_attachment' ? entry['page'] === 'wo' && entry['target_id'] : (entry['w'] ?? entry['wo_id']);
  return (id as Id) || undefined;
}

/** What an entry sets. Of two with the same subject only the later one counts. */
export function subjectOf(entry: Waiting): string {
  const { id, wo_id } = entry.queued;
  if (isIn(entry, 'sync_task')) return `task ${entry.i}`;
  if (isIn(entry, 'sync_reading')) return `reading ${entry.i}`;
  if (isIn(entry, 'sync_status')) return `status ${wo_id}`;
  if (isIn(entry, 'sync_attachment')) return `file ${entry.file}`;
  if (isIn(entry, 'sync_fa')) return `${editSubject(entry)} ${wo_id}`;
  return id;
}

function editSubject(edit: WoEditEntry): string {
  switch (edit.type) {
    case 'employee':
      return `line ${edit.data.wo_employee_id ?? edit.data.timestamp}`;
    case 'fa':
      return Object.keys(edit.data)[0];
    case 'patch':
      return edit.data.field;
    case 'wo_task_result':
      return `choice ${edit.data.wo_task_id}`;
    // The acceptance finishes the work.
    default:
      return edit.type === 1 ? 'authorization' : 'status';
  }
}
