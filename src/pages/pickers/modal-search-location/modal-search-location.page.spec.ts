import { FakeServer } from '../../../testing/fake-server';
import { renderPage, textOf } from '../../../testing/render-page';
import { ModalSearchLocationPage } from './modal-search-location.page';

it.each([
  [{}, ''],
  [{ is_entity: 1 }, 'entity'],
  [{ can_be_all: true }, ''],
])('lists the locations for %o', async (params, type) => {
  const server = new FakeServer().on('GET /tarvo', { data: { items: [] } });
  const fixture = renderPage(ModalSearchLocationPage, params);
  await vi.waitFor(() => expect(server.requests[0]?.query).toEqual({ page: '1', q: '', type }));
  expect(textOf(fixture).includes('IN_MY_SCOPE')).toBe('can_be_all' in params);
});
