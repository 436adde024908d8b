import type { PageName } from '../../providers/navigation/pages';
import type { NotificationItem } from '../../providers/notifications-provider';

type Params = (item: NotificationItem) => object;

/** The screens write into their parameters, so the notification itself stays out of their reach. */
const copy: Params = (item) => ({ ...item });
const id: Params = (item) => ({ id: item.id });
const code: Params = (item) => ({ code: item.id });

const TARGETS: Record<string, [PageName, Params]> = {
  wo: ['WoExecutePage', copy],
  list_wo_resp: ['WoListPage', () => ({ page: 'responsible', notAllocated: 1 })],
  list_wo_exec: ['WoListPage', () => ({ page: 'execute' })],
  new_mr: ['MrViewPage', copy],
  mr: ['MrViewPage', copy],
  list_mr: ['MrListPage', () => ({ page: 'to_val' })],
  mr_cancelled: ['MrCancelledViewPage', copy],
  parameter: ['AssetParameterPage', code],
  sp: ['StockSparePartsPage', code],
  permit: ['WoPermitsPage', (item) => ({ permit_id: item.id })],
  issue: ['StockIssuesCreatePage', id],
  requisition: ['PurchaseRequisitionsCreatePage', id],
  order: ['PurchaseOrdersCreatePage', id],
  receipt: ['StockReceiptsCreatePage', id],
  chat: ['Chat2DiscussionPage', id],
  asset_movement: ['AssetRegisterMovementPage', (item) => ({ asset_code: item.id })],
};

/** The screen that shows what a notification is about; none for some types. */
export function notificationTarget(item: NotificationItem): { page: PageName; params: object } | undefined {
  if (!Object.hasOwn(TARGETS, item.type)) return undefined;
  const [page, params] = TARGETS[item.type];
  return { page, params: params(item) };
}
