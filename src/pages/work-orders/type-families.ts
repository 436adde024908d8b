import type { BasicCodeEntry, BasicData, TypeFamily } from '../../providers/basic-data';

/** The families of types and priorities, in the order in which lists show them. */
export const TYPE_FAMILIES: { family: TypeFamily; label: string }[] = [
  { family: 'corr', label: 'CORRECTIVE' },
  { family: 'prev', label: 'PREVENTIVE' },
  { family: 'imp', label: 'IMPROVEMENT' },
];

/** The entries of all families in one list. */
export function ofAllFamilies(data: BasicData | undefined, list: 'types' | 'priorities'): BasicCodeEntry[] {
  return TYPE_FAMILIES.flatMap(({ family }) => data?.[list]?.[family] ?? []);
}
