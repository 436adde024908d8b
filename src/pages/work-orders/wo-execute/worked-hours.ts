import dayjs from 'dayjs';
import { isNoTime } from '../../../providers/server/server-time';
import type { EmployeeLine } from '../work-order';

type Line = Pick<EmployeeLine, 'wo_worked_time' | 'wo_worked_hour'>;

export function hasStarted({ wo_worked_time }: Line): boolean {
  return !isNoTime(wo_worked_time) && wo_worked_time !== '0';
}

/** Started and stopped: the line tells when somebody worked, and for how long. */
export function hasHours(line: Line): boolean {
  return hasStarted(line) && line.wo_worked_hour != null;
}

/** The time since the start, "HH:mm:ss"; none for a start that is still to come. */
export function workedHours(start: string | number, now = new Date()): string {
  const seconds = Math.max(0, Math.round(dayjs(now).diff(start) / 1000));
  const parts = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60];
  return parts.map((part) => String(part).padStart(2, '0')).join(':');
}
