import { TestBed } from '@angular/core/testing';
import type { LineParams, Members } from '../components/document/document';
import { DialogProvider } from '../providers/dialog-provider';
import { ChangedMeanwhile } from '../providers/server/request-failure';
import { FakeServer } from '../testing/fake-server';
import { onPage } from '../testing/on-page';
import { StockReceiptsSpPage } from '../pages/stock/stock-receipts-sp/stock-receipts-sp.page';
import { PurchaseOrdersSpPage } from '../pages/purchasing/purchase-orders-sp/purchase-orders-sp.page';
import { PurchaseRequisitionsSpPage } from '../pages/purchasing/purchase-requisitions-sp/purchase-requisitions-sp.page';

it.each([
  ['order', 'order_unit_price', () => new PurchaseOrdersSpPage()],
  ['requisition', 'requisition_estimated_unit_price', () => new PurchaseRequisitionsSpPage()],
  ['receipt', 'receipt_sp_unit_price', () => new StockReceiptsSpPage()],
] as const)('no quantity of an %s is saved at a price that the user hasn’t seen', async (kind, price, make) => {
  const server = new FakeServer().on('PUT', {});
  const failed = vi.spyOn(TestBed.inject(DialogProvider), 'handle_error').mockReturnValue();
  const line: Members = { [`${kind}_details_id`]: 5, sp_code: 'A', [`${kind}_qty`]: 2, [price]: 10 };
  const lines = async () => [{ ...line, [price]: 9999 }];
  const params: LineParams<Members> = { document: 7, line, lines, saved: () => undefined };
  const page = onPage(params, (): { line: { value: object; save: () => Promise<boolean> } } => make());
  Object.assign(page.line.value, { [`${kind}_qty`]: 200 });
  await page.line.save();
  expect(server.seen('PUT')).toEqual([]);
  expect(failed).toHaveBeenCalledWith(expect.any(ChangedMeanwhile));
  expect(page.line.value).toMatchObject({ [`${kind}_qty`]: 2, [price]: 9999 });
});
