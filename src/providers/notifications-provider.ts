import { inject, Injectable } from '@angular/core';
import type { Socket } from 'socket.io-client';
import { AppBadge } from '../platform/app-badge';
import { SystemNotifications } from '../platform/system-notifications';
import { settings } from '../settings';
import type { ChatMessage, ReadReceipt } from './chat/chat';
import { ChatsProvider } from './chat/chats-provider';
import { SessionEnd } from './session/session-end';

export interface NotificationItem {
  read: boolean;
  time: string;
  alert: string;
  /** The kind of record that it points to, which decides about the screen that it opens. */
  type: string;
  id: string | number;
  /** The sender's key: the same notification sent twice is listed once. */
  identifier: string | number;
}

interface PushEvent extends Omit<NotificationItem, 'read'> {
  /** 1 lists the notification without a sound. */
  quiet?: unknown;
  object?: ChatMessage;
}

/** What the user is told: the list of notifications, and the connection over which they and the chat arrive. */
@Injectable({ providedIn: 'root' })
export class NotificationsProvider {
  private readonly chats = inject(ChatsProvider);
  private readonly badge = inject(AppBadge);
  private readonly system = inject(SystemNotifications);

  /** Newest first. */
  notifications: NotificationItem[] = [];
  socket?: Socket;
  private connection = 0;

  constructor() {
    this.chats.unread_changed.subscribe(() => this.updateBadge());
    inject(SessionEnd).add(() => {
      this.disconnectLocalNode();
      this.notifications = [];
      this.updateBadge();
    });
  }

  getNbUnread(): number {
    return this.notifications.filter(({ read }) => !read).length;
  }

  setNotificationRead(index: number): void {
    this.notifications[index].read = true;
  }

  getNotifications(): NotificationItem[] {
    return this.notifications;
  }

  updateBadge(): void {
    this.badge.set(this.getNbUnread() + this.chats.totalUnreadCount).catch(console.debug);
  }

  localNotification({ identifier, alert, type, id }: Omit<NotificationItem, 'read' | 'time'>): void {
    this.system
      .show({ id: systemId(identifier), title: 'Tarvo', body: alert, extra: { type, id } })
      .catch(console.debug);
  }

  /** Lists a notification and shows it in the phone's tray, unless it is to be quiet. */
  add(notification: NotificationItem, quiet = false): void {
    this.notifications.unshift(notification);
    this.updateBadge();
    if (!quiet) this.localNotification(notification);
  }

  /**
   * Connects to the node server. After a loss the connection comes back and signs in again by itself, with the token of
   * that moment: the login may have been renewed.
   */
  async connectLocalNode(url: string, push_id: string, token: () => string): Promise<void> {
    this.disconnectLocalNode();
    const connection = this.connection;
    this.chats.identify(push_id, url);
    const { io } = await import('socket.io-client');
    // The session may have ended while the client was loading.
    if (connection !== this.connection) return;

    const isCloud = url === settings.cloud_node_url || url === settings.europe_cloud_node_url;
    const socket = (this.socket = io(url, { withCredentials: true, forceNew: true }));
    socket.on('connect', () => socket.emit('authenticate', { token: isCloud ? settings.cloud_node_token : token() }));
    socket.on('authenticated', () => {
      socket.emit('storeClientInfo', { push_id, device: 'mobile' });
      this.chats.connect();
    });
    socket.on('disconnect', () => this.chats.disconnect());
    socket.on('unauthorized', ({ data }: { data: { type: string } }) =>
      console.warn('The notification server refused the login', data.type),
    );
    socket.on('eam_push', (event: PushEvent) => this.receive(event));
    socket.on('eam_message_read', (receipt: ReadReceipt) => this.chats.updateMessageExist(receipt));
  }

  disconnectLocalNode(): void {
    this.connection++;
    this.socket?.disconnect();
  }

  private receive({ identifier, type, alert, time, id, quiet, object }: PushEvent): void {
    if (this.notifications.some((listed) => listed.identifier === identifier)) return;
    if (type === 'chat' && object) this.chats.receiveMessage(object);
    else this.add({ read: false, time, alert, type, id, identifier }, quiet === 1);
  }
}

/** The phone takes whole numbers of 31 bits; every other key is hashed to one. */
function systemId(identifier: string | number): number {
  if (typeof identifier === 'number' && Number.isInteger(identifier) && Math.abs(identifier) < 2 ** 31) {
    return identifier;
  }
  return [...String(identifier)].reduce((hash, letter) => (hash * 31 + letter.charCodeAt(0)) & 0x7fffffff, 7);
}
