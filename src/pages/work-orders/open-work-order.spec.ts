import type { Navigation } from '../../providers/navigation/navigation';
import { openWorkOrder } from './open-work-order';

it.each([
  [{ id: 1, status: 7 }, 'WoExecutePage'],
  [{ id: 1, status: '8' }, 'WoHistoryPage'],
  [{ wo_id: 1, wo_status: 0 }, 'WoExecutePage'],
  [{ wo_id: 1, wo_status: 9 }, 'WoHistoryPage'],
])('opens %o on %s, with a row of its own', (row, page) => {
  const push = vi.fn();
  void openWorkOrder({ push } as Partial<Navigation> as Navigation, row);
  expect(push).toHaveBeenCalledWith(page, row);
  expect(push.mock.lastCall?.[1]).not.toBe(row);
});
