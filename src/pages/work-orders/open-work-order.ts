import type { Navigation } from '../../providers/navigation/navigation';
import { isClosed } from './work-order-status';

/** A row that names a work order, by `id` or `wo_id`, in whatever list. */
type WorkOrderRow = ({ id: number } | { wo_id: number }) &
  ({ status: number | string } | { wo_status: number | string });

/** Opens a work order where its status belongs: on the execution screen, or in the history. The row stays the list's. */
export function openWorkOrder(navigation: Navigation, row: WorkOrderRow): Promise<void> {
  const status = 'wo_status' in row ? row.wo_status : row.status;
  return navigation.push(isClosed(status) ? 'WoHistoryPage' : 'WoExecutePage', { ...row });
}
