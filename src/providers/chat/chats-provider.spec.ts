/*
 * Runs the real chat service against a fake server and the device storage, and checks its lists,
 * unread counts, receipts and day labels. Setup signs in as "me" and waits for the memory, so each
 * test starts with known totals. Live messages go in through receiveMessage and listed discussions
 * through loadThreads; what comes out is read from the service's fields, from the receipts the
 * server has seen and from the stored memory.
 */
import { TestBed } from '@angular/core/testing';
import { FakeServer } from '../../testing/fake-server';
import { DeviceLocale } from '../../platform/device-locale';
import type { ChatMessage, ChatThread, ReadReceipt } from './chat';
import { ChatsProvider } from './chats-provider';
import { DeviceStorage } from '../device-storage';
import { LanguageProvider } from '../language-provider';

const NODE = 'https://node.test';

/**
 * The discussion id is text here but a number in thread(), so the tests also cover matching the
 * two. `incoming` is left out because addMessages sets it by comparing the author with the user's
 * push id.
 */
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
    vi.spyOn(TestBed.inject(DeviceLocale), 'shortPattern').mockReturnValue('DD.MM.YY, HH:mm');
    // The service turns the locale's pattern into its date format while it is constructed, so the
    // locale must be mocked before this line.
    chats = TestBed.inject(ChatsProvider);
    chats.identify('me', NODE);
    // identify() starts a load without handing back its promise; this call gives one to wait for.
    await chats.loadMemory();
  });

  const live = (...of: Parameters<typeof message>) => chats.receiveMessage(message(...of));
  // The total comes first, then id and count of each discussion in list order, so one comparison
  // checks the order as well.
  const counts = () => [chats.totalUnreadCount, ...chats.threads.map(({ id, unReadMsgCount }) => [id, unReadMsgCount])];
  const list = (items: Partial<ChatThread>[], totalUnreadCount = 0) =>
    server.on('GET /tarvo/api/v1/collaboration/discussions', {
      data: { items, totalUnreadCount, not_read_messages: [], my_base64: '' },
    });

  it('counts a message for a discussion that is not open until the user answers, and puts the discussion first', () => {
    chats.threads = [thread(6), thread(7)];
    live(1);
    expect(counts()).toEqual([1, [7, 1], [6, 0]]);
    // An own message clears its discussion: the total goes from 1 to 1 - 1 = 0. The next one
    // belongs to the unknown discussion 8, which is created and put first, leaving 7 at index 1.
    live(2, 'me');
    live(3, 'me', { thread_id: 8 });
    expect([counts(), chats.threads[1].lastMessage?.status, receipts()]).toEqual([
      [0, [8, 0], [7, 0], [6, 0]],
      'sent',
      [],
    ]);
  });

  it('answers a message for the open discussion with a receipt, unless nobody looks at the screen', async () => {
    chats.threads = [thread(7)];
    chats.openThread(chats.threads[0]);
    live(3);
    expect([chats.totalUnreadCount, receipts()]).toEqual([
      0,
      [{ message_id: 3, thread_id: 7, author_push_id: 'other', status: 'read' }],
    ]);
    // The receipt goes out at once, but the memory is written asynchronously and nobody hands out
    // its promise, so the test polls for it.
    await vi.waitFor(async () => expect(await stored()).toMatchObject({ me: { message_opened: { 7: 3 } } }));

    // With the page hidden, even the open discussion counts as unseen: message 4 raises the total
    // to 1 and sends nothing. Once visible again, setUnreadMessages sends its receipt and takes
    // the 1 off.
    const visibility = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden');
    live(4);
    expect([chats.totalUnreadCount, receipts().length]).toEqual([1, 1]);
    visibility.mockReturnValue('visible');
    chats.setUnreadMessages();
    expect([chats.totalUnreadCount, receipts().length]).toEqual([0, 2]);
  });

  it('lists a message once, with its picture and the furthest state that was heard of it', () => {
    live(1, 'other', { type: 'image', base64: '' });
    // A repeated id only fills in the picture; it returns before counting, so the unread count
    // stays 1.
    live(1, 'other', { type: 'image', base64: 'picture' });
    expect(chats.threads).toMatchObject([{ id: '7', name: 'Line B', unReadMsgCount: 1 }]);
    expect(chats.discussions['7']).toMatchObject([{ base64: 'picture' }]);

    live(5, 'me');
    const receipt = { thread_id: 7, message_id: '5' };
    expect(chats.updateMessageExist({ ...receipt, message_id: 4, status: 'received' })).toBe(false);
    expect(chats.updateMessageExist({ ...receipt, status: 'read' })).toBe(true);
    // After "read", neither "received" from addSent nor "sent" from addMessages may lower the
    // state. Message 2 arrives last but is sorted between 1 and 5.
    chats.addSent(chats.threads[0], message(5, 'me', { status: 'received' }));
    chats.addMessages(7, [message(5, 'me', { status: 'sent' }), message(2, 'me', { status: 'sent' })]);
    expect(chats.discussions['7'].map(({ id, status }) => [id, status])).toEqual([
      [1, 'received'],
      [2, 'sent'],
      [5, 'read'],
    ]);
  });

  it('keeps the total right through searches, reloads and what the server has not heard of yet', async () => {
    // Unless told otherwise, the newest message has ten times the discussion's id: 10 for the
    // first, 20 for the second.
    const listed = (id: number, unReadMsgCount: number, last = id * 10) => ({
      ...{ id, name: `No. ${id}`, type: 'single', base64: '', unReadMsgCount },
      lastMessage: message(last, 'other', { thread_id: id }),
    });
    list([listed(1, 2), listed(2, 3)], 5);
    await chats.loadThreads();
    const [first, second] = chats.threads;
    expect(counts()).toEqual([5, [1, 2], [2, 3]]);

    list([listed(1, 2)], 5);
    // A search returns the record already held, not a copy, and leaves the total alone.
    expect(await chats.loadThreads('No. 1')).toEqual([first]);
    chats.discussions[1] = [message(10, 'other', { thread_id: 1, incoming: true })];
    chats.openThread(first);
    chats.setUnreadMessages();
    // Closing matters for the reload below: the first discussion is no longer on the screen, so
    // its 0 has to come from the remembered opened message 10.
    chats.closeThread(first);
    expect(counts()).toEqual([3, [1, 0], [2, 3]]);

    // The server still counts the first one, and a message arrives while it answers.
    list([listed(1, 2), listed(2, 3)], 5);
    const loading = chats.loadThreads();
    // Message 21 is newer than the listed 20, so the second discussion keeps the larger count,
    // max(4, 3) = 4, and goes first. The first stays at 0, giving a total of 4 rather than the
    // server's 5.
    live(21, 'other', { thread_id: 2 });
    await loading;
    expect(counts()).toEqual([4, [2, 4], [1, 0]]);
    expect(chats.threads).toEqual([second, first]);

    // A list shorter than the server's limit is complete, so the discussion it lacks is dropped
    // along with its count.
    list([listed(2, 0, 22)], 0);
    await chats.loadThreads();
    expect(counts()).toEqual([0, [2, 0]]);
  });

  it('sends receipts for what others wrote, and none that was sent before', () => {
    const receipt = { message_id: 1, thread_id: 7, status: 'read' as const };
    // The user's own entry is filtered out, and the other is sent as "received" although it came
    // in as "read".
    chats.batchMessageReceived([
      { ...receipt, author_push_id: 'me' },
      { ...receipt, author_push_id: 'other' },
    ]);
    expect(receipts()).toEqual([{ ...receipt, author_push_id: 'other', status: 'received' }]);
    chats.openThread(thread(7));
    // Neither message may cause a receipt: the first isn't incoming, the second is already read.
    for (const last of [message(2, 'me'), message(2, 'other', { incoming: true, status: 'read' })]) {
      chats.discussions = { 7: [last] };
      chats.markLastMessageRead();
    }
    expect(receipts()).toHaveLength(1);
  });

  it('remembers each user of the device apart, also when it writes before it has read', async () => {
    const others = { totalUnreadCount: 4, message_opened: { 1: 9 }, message_sent: {} };
    await TestBed.inject(DeviceStorage).set('chat_memory', { other: others, me: { ...others, totalUnreadCount: 2 } });
    // A second instance on the same storage stands for an app restart, with nothing loaded yet.
    const restarted = TestBed.runInInjectionContext(() => new ChatsProvider());
    // Without a push id there is no record to change, so this must leave the storage as it was.
    await restarted.updateMemoryUnread();
    expect(await stored()).toMatchObject({ other: others, me: { totalUnreadCount: 2 } });

    restarted.my_push_id = 'me';
    // The first change loads the memory by itself, which brings the total of 2. Id 8 is below the
    // remembered 9 and changes nothing, and the other user's record survives the write.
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
    ['de', '2024-03-14 23:59:00', 'Gestern 23:59'],
    ['en', '2024-03-13 10:00:00', 'Wednesday 10:00'],
    ['hk', '2024-03-11 10:00:00', '星期壹 10:00'],
    ['en', '2024-03-09 12:01:00', 'Saturday 12:01'],
    ['en', '2024-03-09 12:00:00', '09.03.24 12:00'],
    ['', '2024-03-14 08:00:00', 'Yesterday 08:00'],
    ['', '2024-03-13 10:00:00', '13.03.24 10:00'],
  ])('in "%s" labels a message of %s "%s"', (language, time, label) => {
    // Only Date is faked, so real timers keep working. Six days before this moment is 9 March,
    // 12:00, and the comparison is strict: 12:01 still gets its weekday, 12:00 the date.
    vi.useFakeTimers({ now: new Date(2024, 2, 15, 12), toFake: ['Date'] });
    // A language without a day table falls back to English for yesterday, and to the date for
    // earlier days.
    TestBed.inject(LanguageProvider).current = language;
    expect(chats.msgTime(time)).toBe(label);
  });
});
