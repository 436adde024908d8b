/** What the spare-part picker gives. */
export interface SparePartPick {
  id: number;
  code: string;
  name: string;
  specification: string;
  storage_bin: string;
  current_quantity: number;
  unit: string;
}
