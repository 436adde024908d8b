import { TestBed } from '@angular/core/testing';
import { FakeServer } from '../testing/fake-server';
import type { ChatMessage, ChatThread, ReadReceipt } from './chat';
import { ChatsProvider } from './chats-provider';
import { DeviceStorage } from './device-storage';
import { LanguageProvider } from './language-provider';

const NODE = 'https://node.test';

const message = (id: number, author_push_id = 'other', more: Partial<ChatMessage> = {}) =>
  ({
    id,
    thread_id: '7',
    thread_name: 'Line B',
    thread_type: 'group',
    author_push_id,
    type: 'text',
    ...more,
  }) as ChatMessage;

const thread = (id: number): ChatThread => ({ id, name: '', type: 'single', base64: '', unReadMsgCount: 0, page: 1 });

describe('ChatsProvider', () => {
  let server: FakeServer;
  let chats: ChatsProvider;
  const receipts = () => server.seen('POST /message_read').map(({ body }) => body as ReadReceipt);
  const stored = () => TestBed.inject(DeviceStorage).get<Record<string, unknown>>('chat_memory');

  beforeEach(async () => {
    server = new FakeServer().on('POST /api/v1/message_read', {});
    chats = TestBed.inject(ChatsProvider);
    chats.my_push_id = 'me';
    await chats.loadMemory();
  });

  it('counts a message for a discussion that is not open, and puts the discussion first', () => {
    chats.threads = [thread(6), thread(7)];
    chats.receiveMessage(message(1), NODE);
    expect(chats.threads.map(({ id, unReadMsgCount }) => [id, unReadMsgCount])).toEqual([
      [7, 1],
      [6, 0],
    ]);
    chats.receiveMessage(message(2, 'me'), NODE);
    expect([chats.totalUnreadCount, chats.threads[0].lastMessage?.status, receipts()]).toEqual([1, 'sent', []]);
  });

  it('answers a message for the open discussion with a receipt', async () => {
    chats.threads = [thread(7)];
    chats.currentThread = chats.threads[0];
    const scrolls = vi.fn();
    chats.message_received.subscribe(scrolls);
    chats.receiveMessage(message(3), NODE);
    expect([chats.totalUnreadCount, scrolls.mock.calls.length]).toEqual([0, 1]);
    expect(receipts()).toEqual([{ message_id: 3, thread_id: 7, author_push_id: 'other', status: 'read' }]);
    await vi.waitFor(async () => expect(await stored()).toMatchObject({ me: { message_opened: { 7: 3 } } }));
    expect(
      [{ id: 3 }, { id: 4 }].map(({ id }) => chats.isMessageNew({ ...thread(7), lastMessage: message(id) })),
    ).toEqual([false, true]);
  });

  it('makes a discussion for a message that belongs to none, and takes a second delivery for its picture only', () => {
    chats.receiveMessage(message(1, 'other', { type: 'image', base64: '' }), NODE);
    chats.receiveMessage(message(1, 'other', { type: 'image', base64: 'picture' }), NODE);
    expect(chats.threads).toMatchObject([{ id: '7', name: 'Line B', unReadMsgCount: 1 }]);
    expect(chats.discussions['7']).toMatchObject([{ base64: 'picture' }]);
    expect(chats.totalUnreadCount).toBe(1);
  });

  it('marks the own messages that others have read', async () => {
    chats.receiveMessage(message(5, 'me'), NODE);
    chats.currentThread = chats.threads[0];
    const receipt = { thread_id: 7, message_id: '5' };
    expect(chats.updateMessageExist({ ...receipt, message_id: 4, status: 'read' })).toBe(false);
    expect(chats.updateMessageExist({ ...receipt, status: 'read' })).toBe(true);
    expect(chats.updateMessageExist({ ...receipt, status: 'received' })).toBe(true);
    expect(chats.discussions['7'][0].status).toBe('read');
    await vi.waitFor(() => expect(chats.isMessageRead()).toBe(true));
  });

  it('sends receipts for what others wrote, and none that was sent before', () => {
    const receipt = { message_id: 1, thread_id: 7, status: 'read' as const };
    chats.batchMessageReceived(
      [
        { ...receipt, author_push_id: 'me' },
        { ...receipt, author_push_id: 'other' },
      ],
      NODE,
    );
    expect(receipts()).toEqual([{ ...receipt, author_push_id: 'other', status: 'received' }]);
    chats.currentThread = thread(7);
    for (const last of [message(2, 'me'), message(2, 'other', { incoming: true, status: 'read' })]) {
      chats.discussions = { 7: [last] };
      chats.markLastMessageRead(NODE);
    }
    expect(receipts()).toHaveLength(1);
    chats.discussions = { 7: [message(2, 'other', { incoming: true, status: 'received' })] };
    chats.markLastMessageRead(NODE);
    expect(receipts()[1]).toMatchObject({ message_id: 2, status: 'read' });
  });

  it('remembers each user of the device apart, also when it writes before it has read', async () => {
    const others = { totalUnreadCount: 4, message_opened: { 1: 9 }, message_sent: {} };
    await TestBed.inject(DeviceStorage).set('chat_memory', { other: others, me: { ...others, totalUnreadCount: 2 } });
    const restarted = TestBed.runInInjectionContext(() => new ChatsProvider());
    await restarted.updateMemoryUnread();
    expect(await stored()).toMatchObject({ other: others, me: { totalUnreadCount: 2 } });

    restarted.my_push_id = 'me';
    await restarted.updateMemoryOpened(1, 8);
    expect(restarted.totalUnreadCount).toBe(2);
    expect(await stored()).toEqual({ other: others, me: { ...others, totalUnreadCount: 2 } });
    restarted.closeChat();
    expect([restarted.totalUnreadCount, restarted.threads]).toEqual([0, []]);
    restarted.my_push_id = 'other';
    await restarted.loadMemory();
    expect(restarted.totalUnreadCount).toBe(4);
  });

  // Friday, 15 March 2024, 12:00
  it.each([
    ['en', null, ''],
    ['en', '2024-03-15 09:05:00', '09:05'],
    ['fr', '2024-03-14 23:59:00', 'Hier 23:59'],
    ['cn', '2024-03-14 23:59:00', '昨天 23:59'],
    ['de', '2024-03-14 23:59:00', 'Yesterday 23:59'],
    ['en', '2024-03-13 10:00:00', 'Wednesday 10:00'],
    ['hk', '2024-03-11 10:00:00', '星期壹 10:00'],
    ['en', '2024-03-09 12:01:00', 'Saturday 12:01'],
    ['en', '2024-03-09 12:00:00', '2024-03-09 12:00'],
    ['', '2024-03-14 08:00:00', 'Yesterday 08:00'],
    ['', '2024-03-13 10:00:00', '2024-03-13 10:00'],
  ])('in "%s" labels a message of %s "%s"', (language, time, label) => {
    vi.useFakeTimers({ now: new Date(2024, 2, 15, 12), toFake: ['Date'] });
    TestBed.inject(LanguageProvider).current = language;
    expect(chats.msgTime(time)).toBe(label);
  });
});
