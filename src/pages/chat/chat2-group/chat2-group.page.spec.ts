import { TestBed } from '@angular/core/testing';
import { DISCUSSIONS } from '../../../providers/chat/chats-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { FakeServer } from '../../../testing/fake-server';
import { provideOpenPage, renderPage } from '../../../testing/render-page';
import { Chat2GroupPage } from './chat2-group.page';

it('keeps the name that is typed or saved while the members load', async () => {
  const waiting: (() => void)[] = [];
  const server = new FakeServer()
    .on('PATCH ', { data: {} })
    .on(
      `GET ${DISCUSSIONS}/7/groups`,
      () =>
        new Promise((resolve) =>
          waiting.push(() => resolve({ data: { items: [], am_owner: 1, discussion_group_name: 'Old' } })),
        ),
    );
  TestBed.configureTestingModule({ providers: [provideOpenPage] });
  vi.spyOn(TestBed.inject(DialogProvider), 'presentToast').mockResolvedValue();
  const page = renderPage(Chat2GroupPage, { id: 7, name: 'Old' }).componentInstance;
  const load = async (meanwhile: () => unknown = () => undefined) => {
    const loading = page.members.load();
    await vi.waitFor(() => expect(waiting).toHaveLength(1));
    await meanwhile();
    waiting.pop()!();
    await loading;
    return page.discussion_group_name;
  };
  expect(await load()).toBe('Old');
  expect(await load(() => (page.discussion_group_name = 'New'))).toBe('New');
  expect(await load()).toBe('New');
  expect(await load(() => page.saveGroupname())).toBe('New');
  expect(server.seen('PATCH /discussions').map(({ body }) => body)).toMatchObject([{ value: 'New' }]);
  expect(await load()).toBe('Old');
});
