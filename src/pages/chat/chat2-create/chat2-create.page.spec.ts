import { TestBed } from '@angular/core/testing';
import { DISCUSSIONS } from '../../../providers/chat/chats-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { FakeServer } from '../../../testing/fake-server';
import { provideOpenPage, renderPage } from '../../../testing/render-page';
import { Chat2CreatePage } from './chat2-create.page';

it.each(['Furnace', ''])('makes the group "%s" once when its answer is lost', async (name) => {
  const lost = () => Promise.reject(new TypeError('Failed to fetch'));
  const group = (id: number, discussion = name || 'Ann, Ben') => ({ id, name: discussion, type: 'group', base64: '' });
  // Groups without a message: somebody else's, one with other members, and the new one.
  const owners: Record<number, number> = { 5: 0, 6: 1, 9: 1 };
  const server = new FakeServer().on('GET ', { data: { items: [] } });
  TestBed.configureTestingModule({ providers: [provideOpenPage] });
  const navigation = TestBed.inject(Navigation);
  const push = vi.spyOn(navigation, 'push').mockResolvedValue(undefined as never);
  vi.spyOn(navigation, 'closePage').mockResolvedValue(undefined as never);
  const isOnTop = vi.spyOn(navigation, 'isOnTop').mockReturnValue(true);
  const failed = vi.spyOn(TestBed.inject(DialogProvider), 'handle_error').mockReturnValue();
  const page = renderPage(Chat2CreatePage).componentInstance;
  page.selections = [1, 2].map((id) => ({ id, code: '', name: '', role: '' }));

  const noThreads = { items: [], totalUnreadCount: 0, not_read_messages: [], my_base64: '' };
  server.on(`GET ${DISCUSSIONS}`, { data: noThreads });
  // Nobody can ask what became of it yet.
  server.on(`POST ${DISCUSSIONS}`, () => {
    server.on(`GET ${DISCUSSIONS}`, lost);
    return lost();
  });
  await page.createDiscussion(name);
  expect(failed).toHaveBeenCalledTimes(1);
  server.on(`GET ${DISCUSSIONS}`, ({ path }: { path: string }) => {
    const id = Number(/(\d+)\/groups/.exec(path)?.[1]);
    if (id) return { data: { items: Array(id === 6 ? 2 : 3).fill({}), am_owner: owners[id] } };
    return { data: { ...noThreads, items: [group(5), group(6), group(9)] } };
  });
  await page.createDiscussion(name);
  expect(server.seen('POST /discussions')).toHaveLength(1);
  expect(push).toHaveBeenCalledExactlyOnceWith('Chat2DiscussionPage', { id: 9 });
  // Who has left by the time of the answer stays where he is.
  isOnTop.mockReturnValue(false);
  server.on(`POST ${DISCUSSIONS}`, { data: { result: 'inserted', id: 10, name, base64: '' } });
  await page.createDiscussion(name);
  expect(push).toHaveBeenCalledOnce();
});
