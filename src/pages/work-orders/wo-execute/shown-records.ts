import type { WorkOrderRecords } from '../../../providers/offline/lay-entry';
import { sameValue } from '../../../providers/same-value';
import type { WorkOrderBundle } from '../work-order';

/** Of a work order what its sections show and entries change. */
export type EditedRecords = Pick<WorkOrderBundle, Exclude<keyof WorkOrderRecords, 'attachments'>>;

/**
 * Brings the records on the screen up to date in place: other screens hold the very same. Only what has changed since
 * they were shown last is taken over, so that a remark that is being typed stays.
 */
export function takeOver(target: EditedRecords, next: EditedRecords, last?: EditedRecords): void {
  update(target.wo, next.wo, last?.wo);
  const tasksOf = (records?: EditedRecords) => records?.tasks.flatMap(({ asset_task }) => asset_task) ?? [];
  const [shown, before] = [tasksOf(target), tasksOf(last)];
  const groups = next.tasks.map((group) => ({
    ...group,
    asset_task: merged(group.asset_task, shown, before, 'wo_task_id'),
  }));
  target.tasks.splice(0, target.tasks.length, ...groups);
  const lines = merged(next.employees, target.employees, last?.employees ?? [], 'wo_employee_id');
  target.employees.splice(0, target.employees.length, ...lines);
  target.authorization = next.authorization;
  target.acceptance = next.acceptance;
}

/** The new rows, each as the object that shows it already. */
function merged<Row extends object>(next: Row[], shown: Row[], last: Row[], id: keyof Row): Row[] {
  return next.map((row) => {
    const isSame = (other: Row) => sameValue(other[id], row[id]);
    return update(shown.find(isSame) ?? ({} as Row), row, last.find(isSame));
  });
}

function update<Record extends object>(shown: Record, next: Record, last?: Record): Record {
  for (const name of new Set([...Object.keys(next), ...Object.keys(last ?? {})]) as Set<keyof Record>) {
    if (!last || next[name] !== last[name]) shown[name] = next[name];
  }
  return shown;
}
