import { inject, Injectable } from '@angular/core';
import dayjs from 'dayjs';
import { Subject } from 'rxjs';
import type { ChatMemory, ChatMessage, ChatThread, ReadReceipt } from './chat';
import { DeviceLocale } from '../../platform/device-locale';
import { DeviceStorage } from '../device-storage';
import { API, Data, EamServer } from '../server/eam-server';
import { LanguageProvider } from '../language-provider';
import { NodeServer } from '../server/node-server';
import { sameValue } from '../same-value';
import { datePattern } from '../server/server-time';
import { SessionEnd } from '../session/session-end';

export const DISCUSSIONS = `${API}/collaboration/discussions`;

export const discussionPath = ({ id }: Pick<ChatThread, 'id'>): string => `${DISCUSSIONS}/${encodeURIComponent(id)}`;

/** The server lists no more discussions than these. */
const LISTED = 50;

/** Sunday to Saturday, then yesterday. */
const DAYS: Record<string, string[]> = {
  cn: ['星期天', '星期一', '星期二', '星期三', '星期四', '星期五', '星期六', '昨天'],
  hk: ['星期天', '星期壹', '星期二', '星期三', '星期四', '星期五', '星期六', '昨天'],
  fr: ['Dimanche', 'Lundi', 'Mardi', 'Mercredi', 'Jeudi', 'Vendredi', 'Samedi', 'Hier'],
  en: ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday', 'Yesterday'],
  de: ['Sonntag', 'Montag', 'Dienstag', 'Mittwoch', 'Donnerstag', 'Freitag', 'Samstag', 'Gestern'],
  vi: ['Chủ Nhật', 'Thứ Hai', 'Thứ Ba', 'Thứ Tư', 'Thứ Năm', 'Thứ Sáu', 'Thứ Bảy', 'Hôm qua'],
  th: ['วันอาทิตย์', 'วันจันทร์', 'วันอังคาร', 'วันพุธ', 'วันพฤหัสบดี', 'วันศุกร์', 'วันเสาร์', 'เมื่อวาน'],
};
const YESTERDAY = 7;

/** How far a message has come: it never goes back. */
const STATES = ['sent', 'received', 'read'];

/**
 * The user's discussions, between the chat screens and the notification connection, and who has read what. Only this
 * service changes the lists; a discussion keeps its record for as long as the session lasts.
 */
@Injectable({ providedIn: 'root' })
export class ChatsProvider {
  private readonly storage = inject(DeviceStorage);
  private readonly server = inject(EamServer);
  private readonly node = inject(NodeServer);
  private readonly language = inject(LanguageProvider);
  private readonly datePattern = datePattern(inject(DeviceLocale).shortPattern());

  /** Newest first. */
  threads: ChatThread[] = [];
  /** The cached messages by discussion, oldest first. */
  discussions: Record<string, ChatMessage[]> = {};
  totalUnreadCount = 0;
  my_base64 = '';
  my_push_id = '';
  private node_url = '';
  /** Nothing is missing between the list of discussions and now. */
  discussions_loaded = false;
  /** There are more discussions than the server lists. */
  haveMore = false;
  /** The discussion on the screen. */
  currentThread?: ChatThread;
  /** Messages arrive by themselves. */
  isLive = false;
  /** Tells whether an answer was asked for before the last gap. */
  connections = 0;

  /** The connection stands, for the first time or again: what came before it has to be fetched. */
  readonly connected = new Subject<void>();
  readonly unread_changed = new Subject<void>();
  /** The server has a message of the user's, whichever device wrote it. */
  readonly own_message = new Subject<ChatMessage>();

  /** By push id, for all users of the device. */
  private chat_memory: Record<string, ChatMemory> = {};
  private loaded?: Promise<void>;
  private isFollowed = false;

  constructor() {
    inject(SessionEnd).add(() => this.closeChat());
  }

  /** Says who the user is, and where receipts go; empty for a session that polls. */
  identify(push_id: string, node_url = ''): void {
    this.my_push_id = push_id;
    this.node_url = node_url;
    void this.loadMemory();
  }

  /** Brings back what the device remembers; the unread total of the user at hand comes with it. */
  loadMemory(): Promise<void> {
    this.loaded = this.storage.get<Record<string, ChatMemory>>('chat_memory').then(
      (stored) => {
        this.chat_memory = stored ?? this.chat_memory;
        // Messages may have arrived in the meantime.
        if (!this.discussions_loaded) this.totalUnreadCount += this.memory?.totalUnreadCount ?? 0;
        this.unread_changed.next();
      },
      () => undefined,
    );
    return this.loaded;
  }

  /** Keeps the unread counts right from now on, also while nobody looks at the list. */
  follow(): void {
    this.isFollowed = true;
    this.loadThreads().catch(console.debug);
  }

  connect(): void {
    this.isLive = true;
    this.connections++;
    this.discussions_loaded = false;
    for (const thread of this.threads) this.outdate(thread);
    if (this.isFollowed) this.loadThreads().catch(console.debug);
    this.connected.next();
  }

  disconnect(): void {
    this.isLive = false;
  }

  /** Fetches the discussions, or gives those that a search finds. */
  async loadThreads(q = ''): Promise<ChatThread[]> {
    const before = [...this.threads];
    type Reply = Data<{
      items: ChatThread[];
      totalUnreadCount: number;
      not_read_messages: ReadReceipt[];
      my_base64: string;
    }>;
    const { data } = await this.server.get<Reply>(DISCUSSIONS, { query: { p: 1, q }, timeout: 10_000 });
    await this.loaded;
    this.batchMessageReceived(data.not_read_messages);
    this.my_base64 = data.my_base64;
    const records = data.items.map((listed) => this.upsertThread(listed));
    if (q) {
      this.threads.push(...records.filter((record) => !this.threads.includes(record)));
      return records;
    }
    this.haveMore = records.length >= LISTED;
    const others = this.threads.filter((thread) => !records.includes(thread));
    // What has come or moved up since the list was asked for is newer than all that it holds.
    const isNewer = (thread: ChatThread, at: number) =>
      Number(thread.lastMessage?.id ?? 0) > Number(data.items[at].lastMessage?.id ?? 0);
    const added = others.filter((thread) => !before.includes(thread));
    this.threads = [
      ...added,
      ...records.filter(isNewer),
      ...records.filter((thread, at) => !isNewer(thread, at)),
      ...(this.haveMore ? others.filter((thread) => before.includes(thread)) : []),
    ];
    // The server counts what was read here, too, until it has heard of it.
    const known = sum(data.items);
    const unlisted = this.haveMore ? Number(data.totalUnreadCount) - known : 0;
    this.discussions_loaded = true;
    this.setTotal(unlisted + sum([...added, ...records]));
    return this.threads;
  }

  /** A message that the notification connection brings. */
  receiveMessage(message: ChatMessage): void {
    const id = message.thread_id ?? '';
    const known = this.cachedMessage(id, message.id);
    if (known) {
      // It may lack what only the server gives: the picture, and whether a time stands above the message.
      Object.assign(known, { showTime: message.showTime, base64: message.base64 || known.base64 });
      return;
    }
    message.status = this.isOwn(message) ? 'sent' : 'received';
    this.addMessages(id, [message]);
    const thread = this.threadOf(message);
    this.moveUp(thread, message);
    // Whoever answers on another device has read there.
    if (!message.incoming) this.clearUnread(thread);
    else if (this.isOnScreen(thread)) this.markLastMessageRead();
    else {
      thread.unReadMsgCount++;
      this.setTotal(this.totalUnreadCount + 1);
    }
  }

  /** Puts messages of the server into a discussion, each once and in order. */
  addMessages(thread_id: number | string, messages: ChatMessage[]): void {
    const list = new Map((this.discussions[thread_id] ?? []).map((message) => [String(message.id), message]));
    const added = messages.filter((message) => {
      if (this.my_push_id) message.incoming = !this.isOwn(message);
      const known = list.get(String(message.id));
      if (known) {
        const { status, base64 } = known;
        Object.assign(known, message, { status, base64: message.base64 || base64 });
        advance(known, message.status);
      } else list.set(String(message.id), message);
      return !known;
    });
    this.discussions[thread_id] = [...list.values()].sort(byId);
    for (const message of added) if (!message.incoming) this.own_message.next(message);
  }

  /** The cached messages up to this one don't join those that follow. */
  dropMessages(thread: ChatThread, upTo: number): void {
    this.discussions[thread.id] = this.discussions[thread.id].filter(({ id }) => Number(id) > upTo);
  }

  /** A message written here that the server has taken; its copy may have come before the answer. */
  addSent(thread: ChatThread, message: ChatMessage): void {
    const known = this.cachedMessage(thread.id, message.id);
    if (known) advance(known, message.status);
    else this.discussions[thread.id] = [...(this.discussions[thread.id] ?? []), message].sort(byId);
    this.moveUp(thread, known ?? message);
  }

  /** A discussion made on this device. */
  addThread(thread: Pick<ChatThread, 'id' | 'name' | 'type' | 'base64'>): ChatThread {
    const known = this.findThread(thread.id);
    if (known) return known;
    const made = { ...thread, unReadMsgCount: 0, page: 1, historyMessagesLoaded: true, hasBeginning: true };
    this.threads.unshift(made);
    return made;
  }

  findThread(id: number | string | null | undefined): ChatThread | undefined {
    return this.threads.find((thread) => sameValue(thread.id, id));
  }

  /** The discussion is on the screen from now on. */
  openThread(thread: ChatThread): void {
    this.currentThread = thread;
  }

  closeThread(thread: ChatThread): void {
    if (this.currentThread === thread) this.currentThread = undefined;
  }

  /** The user has all messages of the discussion before them. */
  setUnreadMessages(): void {
    const thread = this.currentThread;
    if (!thread || !this.isOnScreen(thread)) return;
    this.markLastMessageRead();
    const last = this.discussions[thread.id]?.at(-1);
    if (last) void this.updateMemoryOpened(thread.id, Number(last.id));
    this.clearUnread(thread);
  }

  /** Applies a receipt for a message of the user; false when the message isn't cached. */
  updateMessageExist({ thread_id, message_id, status }: Omit<ReadReceipt, 'author_push_id'>): boolean {
    if (status === 'read') void this.updateMemorySent(thread_id, Number(message_id));
    const message = this.cachedMessage(thread_id, message_id);
    if (message) advance(message, status);
    return Boolean(message);
  }

  /** Tells the authors that their messages have reached this device. */
  batchMessageReceived(receipts: ReadReceipt[]): void {
    for (const receipt of receipts.filter(({ author_push_id }) => author_push_id !== this.my_push_id)) {
      this.setMessageStatus({ ...receipt, status: 'received' });
    }
  }

  setMessageStatus(receipt: ReadReceipt): void {
    void this.node.post(this.node_url, 'message_read', receipt);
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
    if (!lastMessage || this.isOwn(lastMessage)) return false;
    const opened = this.memory?.message_opened[id];
    return opened !== undefined && Number(lastMessage.id) > opened;
  }

  /** Whether the others have read a message of the user. */
  isMessageRead({ thread_id, id, status }: ChatMessage): boolean {
    return status === 'read' || (id !== null && Number(id) <= (this.memory?.message_sent[thread_id ?? ''] ?? 0));
  }

  markLastMessageRead(): void {
    const thread_id = this.currentThread?.id;
    const last = thread_id === undefined ? undefined : this.discussions[thread_id]?.at(-1);
    if (thread_id === undefined || !last?.incoming || last.status === 'read' || last.id === null) return;
    const author_push_id = last.author_push_id ?? '';
    this.setMessageStatus({ message_id: last.id, author_push_id, thread_id, status: 'read' });
  }

  /** When a message was sent, as the discussion shows it. */
  msgTime(time: string | Date | null | undefined): string {
    if (!time) return '';
    const sent = dayjs(time);
    const now = dayjs();
    const clock = sent.format('HH:mm');
    if (sent.isSame(now, 'day')) return clock;
    if (sent.isSame(now.subtract(1, 'day'), 'day')) return `${this.translateDay(YESTERDAY)} ${clock}`;
    const day = sent.isAfter(now.subtract(6, 'day')) ? this.translateDay(sent.day()) : '';
    return `${day || sent.format(this.datePattern)} ${clock}`;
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
    this.node_url = '';
    this.discussions_loaded = false;
    this.currentThread = undefined;
    this.isLive = false;
    this.isFollowed = false;
  }

  private get memory(): ChatMemory | undefined {
    return this.chat_memory[this.my_push_id];
  }

  private isOwn(message: ChatMessage): boolean {
    // Without a push id only the server knows.
    return this.my_push_id ? message.author_push_id === this.my_push_id : !message.incoming;
  }

  /** A phone whose display is off shows nothing. */
  private isOnScreen(thread: ChatThread): boolean {
    return thread === this.currentThread && document.visibilityState !== 'hidden';
  }

  private cachedMessage(thread_id: number | string, message_id: unknown): ChatMessage | undefined {
    return this.discussions[thread_id]?.find(({ id }) => sameValue(id, message_id));
  }

  private clearUnread(thread: ChatThread): void {
    const { unReadMsgCount } = thread;
    thread.unReadMsgCount = 0;
    this.setTotal(this.totalUnreadCount - unReadMsgCount);
  }

  private setTotal(count: number): void {
    this.totalUnreadCount = Math.max(0, count);
    this.unread_changed.next();
    void this.updateMemoryUnread();
  }

  /** Messages may have been missed: what is cached of a discussion ends with the last one that surely follows. */
  private outdate(thread: ChatThread): void {
    const cached = this.discussions[thread.id] ?? [];
    if (thread.historyMessagesLoaded) thread.loadedUpTo = Number(cached.at(-1)?.id ?? 0);
    else this.discussions[thread.id] = cached.filter(({ id }) => Number(id) <= (thread.loadedUpTo ?? 0));
    thread.historyMessagesLoaded = false;
  }

  /** The record of a discussion as the server lists it. What came since then is newer. */
  private upsertThread(listed: ChatThread): ChatThread {
    const record = this.findThread(listed.id) ?? { ...listed, page: 1, historyMessagesLoaded: false };
    const { type, base64, lastMessage } = listed;
    const name = listed.name ?? '';
    const isNewer = Number(record.lastMessage?.id ?? 0) > Number(lastMessage?.id ?? 0);
    const counted = isNewer ? Math.max(record.unReadMsgCount, listed.unReadMsgCount) : listed.unReadMsgCount;
    Object.assign(record, { name, type, base64 }, !isNewer && { lastMessage });
    const opened = this.memory?.message_opened[record.id] ?? 0;
    const last = record.lastMessage;
    const isRead = !last || this.isOnScreen(record) || this.isOwn(last) || Number(last.id) <= opened;
    record.unReadMsgCount = isRead ? 0 : Math.max(Number(counted), this.isMessageNew(record) ? 1 : 0);
    return record;
  }

  /** The discussion of a live message, which may be the first that is heard of it. */
  private threadOf({ thread_id, thread_name, thread_type }: ChatMessage): ChatThread {
    const known = this.findThread(thread_id);
    if (known) return known;
    const type = thread_type ?? '';
    const made = { id: thread_id ?? '', name: thread_name ?? '', type, base64: '', unReadMsgCount: 0, page: 1 };
    this.threads.unshift(made);
    return made;
  }

  private moveUp(thread: ChatThread, message: ChatMessage): void {
    if (Number(message.id) < Number(thread.lastMessage?.id ?? 0)) return;
    thread.lastMessage = message;
    this.threads = [thread, ...this.threads.filter((other) => other !== thread)];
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

const byId = (a: ChatMessage, b: ChatMessage) => Number(a.id) - Number(b.id);

function advance(message: ChatMessage, status: ChatMessage['status']): void {
  if (STATES.indexOf(status) > STATES.indexOf(message.status)) message.status = status;
}

const sum = (threads: ChatThread[]) => threads.reduce((total, thread) => total + Number(thread.unReadMsgCount), 0);
