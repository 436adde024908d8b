import { TestBed } from '@angular/core/testing';
import type { ChatMessage, ChatThread } from '../../providers/chat/chat';
import { ChatsProvider, DISCUSSIONS } from '../../providers/chat/chats-provider';
import { ServiceUrlProvider } from '../../providers/server/service-url-provider';
import { FakeServer, SeenRequest } from '../../testing/fake-server';
import { ChatHistory } from './chat-history';

describe('ChatHistory', () => {
  let server: FakeServer;
  let chats: ChatsProvider;
  let history: ChatHistory;
  let thread: ChatThread;
  let newest: number;

  const message = (id: number) => ({ id, thread_id: 7, author_push_id: 'other', type: 'text' }) as ChatMessage;
  const cached = () => chats.discussions[7].map(({ id }) => Number(id));
  const numbers = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, at) => from + at);

  beforeEach(() => {
    newest = 12;
    // Five messages a page.
    server = new FakeServer().on(`GET ${DISCUSSIONS}/7`, ({ query }: SeenRequest) => {
      const end = Number(query['last_message_id'] ?? newest + 1) - 1;
      return { data: { items: numbers(Math.max(1, end - 4), end).map(message), pageIndex: Number(query['p'] ?? 1) } };
    });
    TestBed.inject(ServiceUrlProvider).purl = 'http://plant.test';
    chats = TestBed.inject(ChatsProvider);
    chats.identify('me');
    chats.connect();
    history = TestBed.inject(ChatHistory);
    thread = chats.addThread({ id: 7, name: '', type: 'single', base64: '' });
    Object.assign(thread, { historyMessagesLoaded: false, hasBeginning: false });
  });

  it('goes back page by page to the first message, and keeps what arrives meanwhile', async () => {
    const loading = history.load(thread);
    chats.receiveMessage(message(13));
    await loading;
    expect(cached()).toEqual(numbers(8, 13));
    for (let page = 0; page < 3; page++) await history.loadOlder(thread);
    expect([cached(), thread.page, thread.hasBeginning]).toEqual([numbers(1, 13), 4, true]);
  });

  it.each([
    ['few messages, closes the gap', 21, numbers(8, 22), 2],
    ['very many, begins anew at the end', 100, numbers(76, 101), 5],
  ])('after a connection that was lost for %s', async (_, last, expected, requests) => {
    await history.load(thread);
    chats.disconnect();
    newest = last;
    chats.connect();
    chats.receiveMessage(message(last + 1));
    server.requests.length = 0;
    await history.load(thread);
    expect([cached(), server.seen(`GET ${DISCUSSIONS}/7`).length]).toEqual([expected, requests]);
    expect(thread.historyMessagesLoaded).toBe(true);
  });
});
