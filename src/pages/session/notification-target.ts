import type { Destination } from '../../providers/navigation/pages';
import type { NotificationItem } from '../../providers/notifications-provider';

/** By a notification's type; records are known by their number or by their code. */
const TARGETS: Record<string, (record: { id: number; code: string }) => Destination> = {
  wo: ({ id }) => ({ page: 'WoExecutePage', params: { id } }),
  list_wo_resp: () => ({ page: 'WoListPage', params: { page: 'responsible', notAllocated: 1 } }),
  list_wo_exec: () => ({ page: 'WoListPage', params: { page: 'execute' } }),
  new_mr: ({ id }) => ({ page: 'MrViewPage', params: { id } }),
  mr: ({ id }) => ({ page: 'MrViewPage', params: { id } }),
  list_mr: () => ({ page: 'MrListPage', params: { page: 'to_val' } }),
  mr_cancelled: ({ id }) => ({ page: 'MrCancelledViewPage', params: { id } }),
  parameter: ({ code }) => ({ page: 'AssetParameterPage', params: { code } }),
  sp: ({ code }) => ({ page: 'StockSparePartsPage', params: { code } }),
  permit: ({ id }) => ({ page: 'WoPermitsPage', params: { permit_id: id } }),
  issue: ({ id }) => ({ page: 'StockIssuesCreatePage', params: { id } }),
  requisition: ({ id }) => ({ page: 'PurchaseRequisitionsCreatePage', params: { id } }),
  order: ({ id }) => ({ page: 'PurchaseOrdersCreatePage', params: { id } }),
  receipt: ({ id }) => ({ page: 'StockReceiptsCreatePage', params: { id } }),
  chat: ({ id }) => ({ page: 'Chat2DiscussionPage', params: { id } }),
  asset_movement: ({ code }) => ({ page: 'AssetRegisterMovementPage', params: { asset_code: code } }),
};

/** The screen that shows what a notification is about; none for some types. */
export function notificationTarget({ type, id }: NotificationItem): Destination | undefined {
  return Object.hasOwn(TARGETS, type) ? TARGETS[type]({ id: Number(id), code: String(id) }) : undefined;
}
