import { TestBed } from '@angular/core/testing';
import { Server, type Socket } from 'socket.io';
import { AppBadge } from '../platform/app-badge';
import { SystemNotifications } from '../platform/system-notifications';
import { ChatsProvider } from './chat/chats-provider';
import { NotificationsProvider } from './notifications-provider';
import { SessionEnd } from './session/session-end';

describe('NotificationsProvider', () => {
  const badge = vi.fn(async () => undefined);
  const tray = vi.fn(async () => undefined);
  let notifications: NotificationsProvider;
  let node: Server;
  let url: string;
  /** What each connection has sent. */
  let heard: [string, unknown][];

  beforeEach(() => {
    badge.mockClear();
    tray.mockClear();
    TestBed.overrideProvider(AppBadge, { useValue: { set: badge } });
    TestBed.overrideProvider(SystemNotifications, { useValue: { show: tray } });
    notifications = TestBed.inject(NotificationsProvider);

    heard = [];
    node = new Server(0);
    url = `http://127.0.0.1:${(node as unknown as { httpServer: { address(): { port: number } } }).httpServer.address().port}`;
    node.on('connection', (socket: Socket) => {
      socket.onAny((event: string, sent: unknown) => heard.push([event, sent]));
      socket.on('authenticate', () => socket.emit('authenticated'));
    });
  });

  afterEach(async () => {
    notifications.disconnectLocalNode();
    await node.close();
  });

  const event = { identifier: 7, type: 'wo', alert: 'Pump', time: '2024-03-05 14:07:09', id: 9001 };
  const signedIn = [
    ['authenticate', { token: 'login token' }],
    ['storeClientInfo', { push_id: 'me', device: 'mobile' }],
  ];

  it('signs in again after a lost connection and handles each event once', async () => {
    let token = 'login token';
    await notifications.connectLocalNode(url, 'me', () => token);
    await vi.waitFor(() => expect(heard).toEqual(signedIn));
    token = 'renewed';
    for (const socket of node.sockets.sockets.values()) socket.conn.close();
    await vi.waitFor(() => expect(heard).toHaveLength(4), 5_000);
    expect(heard.slice(2)).toEqual([['authenticate', { token }], signedIn[1]]);

    node.emit('eam_push', event);
    node.emit('eam_push', { ...event, alert: 'sent twice' });
    node.emit('eam_push', { ...event, identifier: '7', quiet: 1 });
    node.emit('eam_push', { ...event, identifier: 8, quiet: '1' });
    await vi.waitFor(() =>
      expect(notifications.notifications.map(({ identifier }) => identifier)).toEqual([8, '7', 7]),
    );
    expect(notifications.notifications[2]).toEqual({ ...event, read: false });
    expect(tray).toHaveBeenCalledTimes(2);

    notifications.setNotificationRead(0);
    TestBed.inject(ChatsProvider).totalUnreadCount = 3;
    notifications.updateBadge();
    expect(badge).toHaveBeenLastCalledWith(5);
  });

  it('keeps chat messages out of the list', async () => {
    await notifications.connectLocalNode(url, 'me', () => 'login token');
    await vi.waitFor(() => expect(heard).toHaveLength(2));
    const chats = TestBed.inject(ChatsProvider);
    const object = { id: 1, thread_id: 3, author_push_id: 'other' };
    node.emit('eam_push', { ...event, type: 'chat', object });
    await vi.waitFor(() => expect(chats.totalUnreadCount).toBe(1));
    expect([notifications.notifications, tray.mock.calls]).toEqual([[], []]);
    node.emit('eam_push', { ...event, type: 'chat' });
    await vi.waitFor(() => expect(notifications.notifications).toHaveLength(1));
  });

  it('leaves one connection, and none after the end of the session', async () => {
    await notifications.connectLocalNode(url, 'first', () => 'a');
    await notifications.connectLocalNode(url, 'me', () => 'login token');
    await vi.waitFor(() => expect(heard.at(-1)).toEqual(signedIn[1]));
    await vi.waitFor(() => expect(node.sockets.sockets.size).toBe(1));
    notifications.add({ ...event, read: false });

    // Also one that is only just being made.
    const connecting = notifications.connectLocalNode(url, 'late', () => 'b');
    TestBed.inject(SessionEnd).run();
    expect(badge).toHaveBeenLastCalledWith(0);
    await connecting;
    await vi.waitFor(() => expect(node.sockets.sockets.size).toBe(0));
    expect(notifications.notifications).toEqual([]);
    expect(heard.map(([, sent]) => sent)).not.toContainEqual({ token: 'b' });
  });

  it.each([
    [12, 12],
    [1_710_000_000_000, expect.any(Number)],
    ['wo-9', expect.any(Number)],
  ])('gives the phone a number that it takes for %s', (identifier, id) => {
    notifications.localNotification({ ...event, identifier });
    expect(tray).toHaveBeenCalledWith({ id, title: 'Tarvo', body: 'Pump', extra: { type: 'wo', id: 9001 } });
    const [[shown]] = tray.mock.calls as unknown as [[{ id: number }]];
    expect(Math.abs(shown.id)).toBeLessThan(2 ** 31);
  });
});
