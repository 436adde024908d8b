import type { BasicCodeEntry, BasicData, TypeFamily } from '../../../providers/records/basic-data';

/** The families of types and priorities, in the order in which lists show them. */
export const TYPE_FAMILIES: { family: TypeFamily; label: string }[] = [
  { family: 'corr', label: 'CORRECTIVE' },
  { family: 'prev', label: 'PREVENTIVE' },
  { family: 'imp', label: 'IMPROVEMENT' },
];

/** Whether a type or priority is offered on maintenance requests. */
export function isForRequests({ in_mr }: BasicCodeEntry): boolean {
  return Number(in_mr ?? 1) !== 0;
}

/** The types or priorities of each family. */
export function typeFamilies(data: BasicData | undefined, list: 'types' | 'priorities'): BasicCodeEntry[][] {
  return TYPE_FAMILIES.map(({ family }) => data?.[list]?.[family] ?? []);
}
