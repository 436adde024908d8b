import dayjs from 'dayjs';
import { isNoTime } from '../../providers/server/server-time';

/** A time of a work order: the server's text, ISO text, or milliseconds. */
type Time = string | number | null;

/** What the hours-and-minutes input is opened with. */
export interface DurationParams {
  field: string;
  title: string;
  current_value: string | null;
  /** "CORR" for corrective work. */
  wo_type: string;
  wo_creation_time: Time;
  wo_failure_time: Time;
  wo_start_time: Time;
  wo_last_start_time: Time;
  wo_schedule_time: Time;
  /** Those of an employee's line. */
  times: { scheduled_time?: Time; target_time?: Time };
  wo_worked_time: string | null;
}

/** The answer of the hours-and-minutes input: "HH:mm", or "" when the user cleared it. */
export interface DurationPick {
  value: string;
  field: string;
}

/** Hours and minutes as they are typed: two digits or more. */
export type Duration = [hours: string, minutes: string];

const NONE: Duration = ['', ''];

export const padded = (value: string | number): string => String(value).padStart(2, '0');

/** What an empty field proposes, so that the user only has to confirm. */
export function proposedDuration(params: Partial<DurationParams>, now = new Date()): Duration {
  switch (params.field) {
    case 'wo_downtime':
    case 'wo_prod_losses':
      return compute_downtime(params, now);
    case 'wo_allocated_hour':
    case 'wo_worked_hour':
      return compute_hours(params, now);
    default:
      return NONE;
  }
}

/** The time since the work went down. */
function compute_downtime(params: Partial<DurationParams>, now: Date): Duration {
  const starts =
    params.wo_type === 'CORR'
      ? [params.wo_failure_time]
      : [params.wo_last_start_time, params.wo_start_time, params.wo_schedule_time];
  const start = [...starts, params.wo_creation_time].find((time) => !isNoTime(time));
  return between(start ?? now, now);
}

/** The time that is planned for an employee, or that has passed since the work began. */
function compute_hours({ field, times, wo_worked_time }: Partial<DurationParams>, now: Date): Duration {
  const planned = field === 'wo_allocated_hour';
  const start = planned ? times?.scheduled_time : wo_worked_time;
  if (!start || isNoTime(start)) return NONE;
  const end = planned ? times?.target_time : now;
  return between(String(start).replace('Z', ''), end || 0);
}

function between(start: string | number | Date, end: string | number | Date): Duration {
  const minutes = Math.round(dayjs(end).diff(start, 'minute', true));
  return minutes > 0 ? [padded(Math.floor(minutes / 60)), padded(minutes % 60)] : ['00', '00'];
}

const digits = (text: string): string => text.replace(/\D/g, '');

/** Minutes after a key: always two digits below 60, a new digit pushes out the first. */
export function typedMinutes(text: string): string {
  const typed = padded(digits(text)).slice(-2);
  return typed[0] > '5' ? `0${typed[1]}` : typed;
}

export const typedHours = digits;
