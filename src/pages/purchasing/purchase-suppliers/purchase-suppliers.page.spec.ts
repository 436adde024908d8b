import { FakeServer } from '../../../testing/fake-server';
import { renderPage, textOf } from '../../../testing/render-page';
import { PurchaseSuppliersPage } from './purchase-suppliers.page';

it('offers to ask again for a supplier that the server doesn’t find', async () => {
  new FakeServer().on('GET /tarvo', { data: {} });
  const fixture = renderPage(PurchaseSuppliersPage, { code: 'S9' });
  fixture.componentInstance.ionViewWillEnter();
  await vi.waitFor(() => expect(fixture.componentInstance.record.failure).toBeTruthy());
  fixture.detectChanges();
  expect(textOf(fixture)).toContain('RETRY');
});
