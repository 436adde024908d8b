import { TestBed } from '@angular/core/testing';
import { Navigation } from '../../../providers/navigation/navigation';
import { FakeServer } from '../../../testing/fake-server';
import { onPage } from '../../../testing/on-page';
import { lastMovement } from '../tool';
import { StockToolsViewPage } from './stock-tools-view.page';

it('shows a tool as issued, also when it was still being read again meanwhile', async () => {
  const movement = { nature: 0, employee: 'E9 Jo', time: '2027-01-01 08:00:00' };
  const answers: ((reply: object) => void)[] = [];
  new FakeServer().on('GET', () => new Promise((resolve) => answers.push(resolve)));
  const answer = async (at: number, reply: object) => {
    await vi.waitFor(() => expect(answers.length).toBeGreaterThan(at));
    answers[at]({ data: { item: { asset_code: 'T1' }, ...reply } });
  };
  const page = onPage({ code: 'T1' }, () => new StockToolsViewPage());
  const shown = () => lastMovement(page.record.value!)?.nature;
  page.ionViewWillEnter();
  await answer(0, {});
  await vi.waitFor(() => expect(page.record.value).toBeDefined());

  page.ionViewWillEnter();
  vi.spyOn(TestBed.inject(Navigation), 'openModal').mockResolvedValue(movement as never);
  const issuing = page.move('StockToolsIssuePage');
  await vi.waitFor(() => expect(shown()).toBe(0));
  await answer(1, {});
  await answer(2, { movement });
  await issuing;
  expect(shown()).toBe(0);
});
