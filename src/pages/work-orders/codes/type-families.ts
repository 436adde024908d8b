import type { BasicCodeEntry, BasicData, TypeFamily } from '../../../providers/records/basic-data';

/** The families of types and priorities, in the order in which lists show them. */
export const TYPE_FAMILIES: { family: TypeFamily; label: string }[] = [
  { family: 'corr', label: 'CORRECTIVE' },
  { family: 'prev', label: 'PREVENTIVE' },
  { family: 'imp', label: 'IMPROVEMENT' },
];

/** The types or priorities of each family. */
export function typeFamilies(data: BasicData | undefined, list: 'types' | 'priorities'): BasicCodeEntry[][] {
  return TYPE_FAMILIES.map(({ family }) => data?.[list]?.[family] ?? []);
}
