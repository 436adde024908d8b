import type { BasicCodeEntry, BasicData } from '../../../providers/records/basic-data';
import { sameValue } from '../../../providers/same-value';
import { isNoTime, toLocalIso } from '../../../providers/server/server-time';
import { typeFamilies } from '../codes/type-families';

/** Null, or zeros, is no time. */
type Time = string | null;

/** What the planning of a work order may change. The server sends more members, and gets them back as they came. */
export interface EditableWorkOrder {
  wo_id: number;
  wo_name: string;
  /** HTML. */
  wo_description: string;
  wo_status: number;
  wo_failure_time: Time;
  wo_schedule_time: Time;
  wo_target_time: Time;
  wo_start_time: Time;
  wo_finish_time: Time;
  wo_type_id: number | null;
  type_code: string;
  type_name: string;
  wo_priority_id: number | null;
  priority_code: string;
  priority_name: string;
  wo_speciality_id: number | null;
  speciality_code: string;
  speciality_name: string;
  wo_confirmation: number;
  wo_external_cost: number | string;
  /** Code and name in one text. */
  wo_responsible: string | null;
  wo_responsible_id: number | null;
  wo_cost_center: string;
  wo_cost_center_id: number | null;
}

const TIMES = [
  'wo_failure_time',
  'wo_schedule_time',
  'wo_target_time',
  'wo_start_time',
  'wo_finish_time',
] as const satisfies (keyof EditableWorkOrder)[];

/** The server's work order as the form holds it: its times keep their digits, whatever zone the phone is in. */
export function editable(wo: EditableWorkOrder, data: BasicData | undefined): EditableWorkOrder {
  const copy = { ...wo, wo_status: Number(wo.wo_status) };
  for (const name of TIMES) if (!isNoTime(copy[name])) copy[name] = toLocalIso(copy[name]);
  copy.wo_type_id = knownId(typeFamilies(data, 'types').flat(), copy.wo_type_id, copy.type_code);
  copy.wo_priority_id = knownId(typeFamilies(data, 'priorities').flat(), copy.wo_priority_id, copy.priority_code);
  copy.wo_speciality_id = knownId(data?.specialities ?? [], copy.wo_speciality_id, copy.speciality_code);
  return copy;
}

/** The form's work order as the server takes it: a time that was cleared is null. */
export function edited(wo: EditableWorkOrder): EditableWorkOrder {
  const copy = { ...wo };
  for (const name of TIMES) copy[name] ||= null;
  return copy;
}

/** Families may share a code, so it only stands in for an id that the lists don't hold. */
function knownId(entries: BasicCodeEntry[], id: number | null, code: string): number | null {
  if (entries.some((entry) => sameValue(entry.id, id))) return id;
  return entries.findLast((entry) => entry.code === code)?.id ?? id;
}
