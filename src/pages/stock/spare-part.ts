import type { LabelledRecord } from '../../components/record-label';

/** A row of the register, as lists and the picker show it. */
export interface SparePartListItem extends LabelledRecord {
  id: number;
  specification: string;
  unit: string;
  /** The storage bin. */
  bin?: string | null;
  quantity?: number | string | null;
}
