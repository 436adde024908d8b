import type { BasicCodeEntry, BasicData } from '../../providers/basic-data';

/** The types or priorities of each family, in the order in which lists show them. */
export function typeFamilies(data: BasicData | undefined, list: 'types' | 'priorities'): BasicCodeEntry[][] {
  return (['corr', 'prev', 'imp'] as const).map((family) => data?.[list]?.[family] ?? []);
}
