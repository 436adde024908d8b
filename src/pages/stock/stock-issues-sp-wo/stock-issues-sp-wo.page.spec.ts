import { TestBed } from '@angular/core/testing';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { RunningSaves } from '../../../providers/running-saves';
import { FakeServer, SeenRequest } from '../../../testing/fake-server';
import { onPage } from '../../../testing/on-page';
import { StockIssuesSpWoPage } from './stock-issues-sp-wo.page';

const ISSUE = '/tarvo/mobile/api/v1/stock/issues/7';
const planned = (sp_code: string, sp_current_quantity: unknown = 5, to_be_issued: unknown = 2) => ({
  ...{ sp_code, sp_current_quantity, to_be_issued },
});

it('marks what can be issued, and stores each part once, whatever happens on the way', async () => {
  const details: { issue_details_id: number; sp_code: string; issue_qty: number }[] = [];
  const store = ({ body }: SeenRequest) => {
    const line = body as { sp_code: string; issue_qty: number };
    details.push({ issue_details_id: details.length + 1, ...line });
    return { data: { rowCount: 1, id: details.length } };
  };
  const items = [planned('A'), planned('B'), planned('C'), planned('none left', '0'), planned('all issued', 5, null)];
  const server = new FakeServer()
    .on('GET /tarvo/mobile/api/v1/maintenance/work_orders/4/spare_parts/', { data: { items } })
    .on(`GET ${ISSUE}`, () => ({ data: { item: {}, details } }));
  const dialogCtrl = TestBed.inject(DialogProvider);
  const failed = vi.spyOn(dialogCtrl, 'handle_error').mockReturnValue();
  const confirm = vi.spyOn(dialogCtrl, 'stdConfirm');
  const close = vi.spyOn(TestBed.inject(Navigation), 'closePage').mockResolvedValue();
  const page = onPage({ issue_id: 7, wo_id: 4, details: [] }, () => new StockIssuesSpWoPage());
  const checked = () => page.checked.map(({ sp_code }) => sp_code).join();
  await vi.waitFor(() => expect(checked()).toBe('A,B,C'));

  const refuseB = (request: SeenRequest) =>
    (request.body as { sp_code: string }).sp_code === 'B'
      ? { error: { code: 409, message: 'Locked' } }
      : store(request);
  server.on(`POST ${ISSUE}/details/`, refuseB);
  await page.validIssue();
  expect([checked(), failed.mock.calls.length, close.mock.calls.length]).toEqual(['B', 1, 0]);

  // Stored, but neither the answer nor a look at the issue comes through.
  server
    .on(`GET ${ISSUE}`, () => Promise.reject(new TypeError()))
    .on(`POST ${ISSUE}/details/`, (request: SeenRequest) => {
      store(request);
      return Promise.reject(new TypeError());
    });
  await page.validIssue();
  expect(checked()).toBe('B');
  server.on(`GET ${ISSUE}`, () => ({ data: { item: {}, details } }));
  // Marked while the others are being inserted.
  const inserting = page.validIssue();
  page.parts.rows[3].checked = true;
  await inserting;
  expect([checked(), close.mock.calls.length]).toEqual(['none left', 0]);
  page.parts.rows[3].checked = false;
  page.parts.rows[1].checked = true;
  details.pop();
  server.on(`POST ${ISSUE}/details/`, store);
  await page.validIssue();
  expect(details.map(({ sp_code }) => sp_code)).toEqual(['A', 'C', 'B']);
  expect(close).toHaveBeenLastCalledWith(page);
  expect(confirm).not.toHaveBeenCalled();
});

it('knows what it still inserted when it was closed', async () => {
  const line = { issue_details_id: 1, sp_code: 'A', issue_qty: 2 };
  new FakeServer()
    .on('GET /tarvo/mobile/api/v1/maintenance/work_orders/4/spare_parts/', { data: { items: [planned('A')] } })
    .on(`GET ${ISSUE}`, { data: { item: {}, details: [line] } });
  let end!: () => void;
  void TestBed.inject(RunningSaves).run('issue 7', new Promise<void>((resolve) => (end = resolve)));
  const page = onPage({ issue_id: 7, wo_id: 4, details: [] }, () => new StockIssuesSpWoPage());
  end();
  await vi.waitFor(() => expect(page.parts.rows.map((part) => page.spInDetails(part))).toEqual([true]));
});
