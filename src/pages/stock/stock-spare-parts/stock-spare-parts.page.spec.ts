import { TestBed } from '@angular/core/testing';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { RIGHTS } from '../../../providers/records/site-config';
import { FakeServer } from '../../../testing/fake-server';
import { renderPage, tap, textOf } from '../../../testing/render-page';
import { StockSparePartsPage } from './stock-spare-parts.page';

const move = (type: string, id: number) => ({ type, id, qty: 1, status: 6, transaction_time: '2026-12-01 08:00:00' });

it('leads only to documents that the user has the right to see', async () => {
  const transactions = [move('RECEIPT', 7001), move('ISSUE', 7101), move('RETURN', 7201), move('ADJUSTMENT', 7301)];
  new FakeServer().on('GET /tarvo/mobile/api/v1/stock/spare_parts/HY-1', {
    data: { item: { sp_id: 1, sp_code: 'HY-1', sp_name: 'Hose' }, attachments: [], transactions },
  });
  vi.spyOn(TestBed.inject(AuthProvider), 'getUserRight').mockImplementation((right) => Number(right === RIGHTS.issues));
  const push = vi.spyOn(TestBed.inject(Navigation), 'push').mockResolvedValue();
  const page = renderPage(StockSparePartsPage, { code: 'HY-1' });
  page.componentInstance.ionViewWillEnter();
  await vi.waitFor(() => expect(textOf(page)).toContain('7301'));

  for (const { id } of transactions) tap(page, String(id));
  expect(push.mock.calls).toEqual([['StockIssuesCreatePage', transactions[1]]]);
});
