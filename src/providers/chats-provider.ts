import { inject, Injectable } from '@angular/core';
import dayjs from 'dayjs';
import { Subject } from 'rxjs';
import type { ChatMemory, ChatMessage, ChatThread, ReadReceipt } from './chat';
import { DeviceStorage } from './device-storage';
import { LanguageProvider } from './language-provider';
import { NodeServer } from './node-server';
import { sameValue } from './same-value';
import { SessionEnd } from './session-end';

const ENGLISH_DAYS = ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday', 'Yesterday'];

/** Sunday to Saturday, then yesterday. */
const DAYS: Record<string, string[]> = {
  cn: ['星期天', '星期一', '星期二', '星期三', '星期四', '星期五', '星期六', '昨天'],
  hk: ['星期天', '星期壹', '星期二', '星期三', '星期四', '星期五', '星期六', '昨天'],
  fr: ['Dimanche', 'Lundi', 'Mardi', 'Mercredi', 'Jeudi', 'Vendredi', 'Samedi', 'Hier'],
  en: ENGLISH_DAYS,
  de: ENGLISH_DAYS,
  vi: ENGLISH_DAYS,
  th: ENGLISH_DAYS,
};
const YESTERDAY = 7;

/** The user's discussions, between the chat screens and the notification connection, and who has read what. */
@Injectable({ providedIn: 'root' })
export class ChatsProvider {
  private readonly storage = inject(DeviceStorage);
  private readonly node = inject(NodeServer);
  private readonly language = inject(LanguageProvider);

  threads: ChatThread[] = [];
  /** The cached messages by discussion, oldest first. */
  discussions: Record<string, ChatMessage[]> = {};
  totalUnreadCount = 0;
  my_base64 = '';
  my_push_id = '';
  /** Whether the discussion list was fetched in this session. */
  discussions_loaded = false;
  /** The discussion on the screen. */
  currentThread?: ChatThread;
  /** A message for the discussion on the screen has arrived. */
  readonly message_received = new Subject<void>();

  /** By push id, for all users of the device. */
  private chat_memory: Record<string, ChatMemory> = {};
  private loaded?: Promise<void>;

  constructor() {
    inject(SessionEnd).add(() => this.closeChat());
  }

  /** Brings back what the device remembers; the unread total of the user at hand comes with it. */
  loadMemory(): Promise<void> {
    this.loaded = this.storage.get<Record<string, ChatMemory>>('chat_memory').then(
      (stored) => {
        this.chat_memory = stored ?? this.chat_memory;
        this.totalUnreadCount = this.chat_memory[this.my_push_id]?.totalUnreadCount ?? this.totalUnreadCount;
      },
      () => undefined,
    );
    return this.loaded;
  }

  /** A message that the notification connection brings. */
  receiveMessage(message: ChatMessage, node_url: string): void {
    message.incoming = message.author_push_id !== this.my_push_id;
    message.status = message.incoming ? 'received' : 'sent';
    const id = String(message.thread_id);
    const known = this.checkMessageExist({ thread_id: id, message_id: message.id });
    if (known) {
      // A second delivery only brings the picture that the first one lacked.
      if (message.type === 'image') this.updateMessageBase64(message);
      return;
    }
    this.discussions[id] = [...(this.discussions[id] ?? []), message].sort((a, b) => Number(a.id) - Number(b.id));
    const thread = this.threads.find((listed) => sameValue(listed.id, id));
    if (thread) this.updateThread(thread, message, node_url);
    else this.addThread(message);
    void this.updateMemoryUnread();
  }

  checkMessageExist({ thread_id, message_id }: { thread_id: number | string; message_id: unknown }): boolean {
    return Boolean(this.cachedMessage(thread_id, message_id));
  }

  /** Applies a receipt for a message of the user; false when the message isn't cached. */
  updateMessageExist({ thread_id, message_id, status }: Omit<ReadReceipt, 'author_push_id'>): boolean {
    const message = this.cachedMessage(thread_id, message_id);
    if (!message) return false;
    if (message.status !== 'read') message.status = status;
    if (status === 'read') void this.updateMemorySent(thread_id, Number(message_id));
    return true;
  }

  updateMessageBase64(message: ChatMessage): void {
    const cached = this.cachedMessage(String(message.thread_id), message.id);
    if (cached) cached.base64 = message.base64;
  }

  /** Tells the authors that their messages have reached this device. */
  batchMessageReceived(receipts: ReadReceipt[], node_url: string): void {
    for (const receipt of receipts.filter(({ author_push_id }) => author_push_id !== this.my_push_id)) {
      this.setMessageStatus({ ...receipt, status: 'received' }, node_url);
    }
  }

  setMessageStatus(receipt: ReadReceipt, node_url: string): void {
    void this.node.post(node_url, 'message_read', receipt);
    if (receipt.status === 'read') void this.updateMemoryOpened(receipt.thread_id, Number(receipt.message_id));
  }

  updateMemoryOpened(thread_id: number | string, message_id: number): Promise<void> {
    return this.remember('message_opened', thread_id, message_id);
  }

  updateMemorySent(thread_id: number | string, message_id: number): Promise<void> {
    return this.remember('message_sent', thread_id, message_id);
  }

  updateMemoryUnread(): Promise<void> {
    return this.changeMemory((memory) => (memory.totalUnreadCount = this.totalUnreadCount));
  }

  /** Whether somebody wrote after the last message that was opened here; a discussion never opened has nothing new. */
  isMessageNew({ id, lastMessage }: ChatThread): boolean {
    if (!lastMessage || lastMessage.author_push_id === this.my_push_id) return false;
    const opened = this.chat_memory[this.my_push_id]?.message_opened[id];
    return opened !== undefined && Number(lastMessage.id) > opened;
  }

  /** Whether the last message of the open discussion is the user's own and has been read. */
  isMessageRead(): boolean {
    const { id, lastMessage } = this.currentThread ?? {};
    if (id === undefined || !lastMessage) return false;
    return sameValue(this.chat_memory[this.my_push_id]?.message_sent[id], lastMessage.id);
  }

  markLastMessageRead(node_url: string): void {
    const thread_id = this.currentThread?.id;
    const last = thread_id === undefined ? undefined : this.discussions[thread_id]?.at(-1);
    if (thread_id === undefined || !last?.incoming || last.status === 'read' || last.id === null) return;
    const author_push_id = last.author_push_id ?? '';
    this.setMessageStatus({ message_id: last.id, author_push_id, thread_id, status: 'read' }, node_url);
  }

  /** When a message was sent, as the discussion shows it. */
  msgTime(time: string | Date | null | undefined): string {
    if (!time) return '';
    const sent = dayjs(time);
    const now = dayjs();
    const clock = sent.format('HH:mm');
    if (sent.isSame(now, 'day')) return clock;
    if (sent.isSame(now.subtract(1, 'day'), 'day')) return `${this.translateDay(YESTERDAY)} ${clock}`;
    const date = sent.format('YYYY-MM-DD');
    const day = sent.isAfter(now.subtract(6, 'day')) ? this.translateDay(sent.day()) : '';
    return `${day || date} ${clock}`;
  }

  translateDay(index: number): string {
    return DAYS[this.language.current]?.[index] ?? (index === YESTERDAY ? 'Yesterday' : '');
  }

  /** Forgets the user's discussions. What the device remembers of them stays for the next sign-in. */
  closeChat(): void {
    this.threads = [];
    this.discussions = {};
    this.totalUnreadCount = 0;
    this.my_base64 = '';
    this.my_push_id = '';
    this.discussions_loaded = false;
    this.currentThread = undefined;
  }

  /** Newest first; a discussion without a live message keeps its place behind them. */
  sortThreads(): void {
    this.threads.sort((a, b) => (b.timestamp ?? 0) - (a.timestamp ?? 0));
  }

  private cachedMessage(thread_id: number | string, message_id: unknown): ChatMessage | undefined {
    return this.discussions[thread_id]?.find(({ id }) => sameValue(id, message_id));
  }

  private updateThread(thread: ChatThread, message: ChatMessage, node_url: string): void {
    thread.timestamp = Date.now() / 1000;
    thread.lastMessage = message;
    if (message.incoming && sameValue(this.currentThread?.id, thread.id)) {
      const author_push_id = message.author_push_id ?? '';
      const receipt = { message_id: Number(message.id), thread_id: thread.id, author_push_id, status: 'read' } as const;
      this.setMessageStatus(receipt, node_url);
      this.message_received.next();
    } else if (message.incoming) {
      thread.unReadMsgCount++;
      this.totalUnreadCount++;
    }
    this.sortThreads();
  }

  private addThread(message: ChatMessage): void {
    this.threads.unshift({
      id: message.thread_id ?? '',
      lastMessage: message,
      unReadMsgCount: 1,
      name: message.thread_name,
      page: 1,
      base64: '',
      type: message.thread_type ?? '',
      historyMessagesLoaded: false,
    });
    this.totalUnreadCount++;
  }

  private remember(list: 'message_opened' | 'message_sent', thread_id: number | string, id: number): Promise<void> {
    return this.changeMemory((memory) => {
      if (id <= (memory[list][thread_id] ?? 0)) return;
      memory[list][thread_id] = id;
      memory.totalUnreadCount = this.totalUnreadCount;
    });
  }

  /** The memory is one record for all users: it must be read before it is written for the first time. */
  private async changeMemory(change: (memory: ChatMemory) => void): Promise<void> {
    const user = this.my_push_id;
    if (!user) return;
    await (this.loaded ?? this.loadMemory());
    if (user !== this.my_push_id) return;
    const memory = (this.chat_memory[user] ??= { totalUnreadCount: 0, message_opened: {}, message_sent: {} });
    change(memory);
    await this.storage.set('chat_memory', this.chat_memory).catch(() => undefined);
  }
}
