import type { CodeName } from '../../providers/records/code-name';

/*
 * What the pickers give: `openModal('ModalSearchEmployeePage', …)`. Undefined means that the user
 * closed the picker, and changes nothing.
 */

/** Of an asset, a location, a supplier and most other records. */
export type CodeNamePick = CodeName;

export interface EmployeePick extends CodeNamePick {
  spe_id: number;
}

/** Work orders have no code. */
export type WorkOrderPick = Omit<CodeNamePick, 'code'> & { code?: string };

export interface ContractPick {
  id: number;
  label: string;
}

/** With the id -1 the name is that of a new message, which the opener's record brings along. */
export interface ErrorMessagePick {
  id: number;
  name: string;
}
