/*
 * Checks how the cascade page treats its single answer: 49 values, one below the page size of 50,
 * are announced as the last, while a full 50 are not. Scrolling on sends no second request in
 * either case.
 */
import { FakeServer } from '../../../testing/fake-server';
import { renderPage, textOf } from '../../../testing/render-page';
import { ModalFreefieldCascadePage } from './modal-freefield-cascade.page';

it.each([
  [49, true],
  [50, false],
])('tells at %i values of a cascade whether these are all: %s', async (count, all) => {
  const server = new FakeServer().on('POST /tarvo', {
    data: { items: Array.from({ length: count }, (_, at) => ({ value: `Room ${at}` })) },
  });
  const fixture = renderPage(ModalFreefieldCascadePage, { field: { name: 'room' }, value_parent: 'Hall A' });
  // Counting starts at 0, so Room 48 is the 49th value.
  await vi.waitFor(() => expect(textOf(fixture)).toContain('Room 48'));
  expect(textOf(fixture).includes('LAST_RESULT_REACHED')).toBe(all);
  await fixture.componentInstance.items.infiniteList();
  expect(server.requests.map(({ path, body }) => [path.split('/').at(-1), body])).toEqual([
    ['room', { value_parent: 'Hall A' }],
  ]);
});
