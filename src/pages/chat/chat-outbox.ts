import { inject, Injectable } from '@angular/core';
import { AuthProvider } from '../../providers/session/auth-provider';
import type { ChatMessage, ChatThread } from '../../providers/chat/chat';
import { ChatsProvider, discussionPath } from '../../providers/chat/chats-provider';
import { DeviceStorage } from '../../providers/device-storage';
import { DialogProvider } from '../../providers/dialog-provider';
import { Data, EamServer } from '../../providers/server/eam-server';
import { isOffline, RequestFailure } from '../../providers/server/request-failure';
import { sameValue } from '../../providers/same-value';
import { serverTime } from '../../providers/server/server-time';
import { ServiceUrlProvider } from '../../providers/server/service-url-provider';
import { SessionEnd } from '../../providers/session/session-end';
import { ChatHistory } from './chat-history';

/** A message on its way to the server. The device keeps it until it has arrived. */
export interface Unsent {
  key: string;
  thread_id: ChatThread['id'];
  message: ChatMessage;
  file?: File;
  /**
   * The newest message of the discussion when this one was first sent. An answer may be lost: if the discussion then
   * holds the same message after that one, it has arrived.
   */
  after?: number;
  /** Messages of the server with the same content that are known to be others. */
  others?: number[];
  state: 'waiting' | 'sending' | 'failed';
}

type Sent = Data<{ id: number; not_sent: number }>;

/** What the user has written, recorded or begun to write and the server doesn't have yet. */
@Injectable({ providedIn: 'root' })
export class ChatOutbox {
  private readonly auth = inject(AuthProvider);
  private readonly chats = inject(ChatsProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly history = inject(ChatHistory);
  private readonly server = inject(EamServer);
  private readonly serviceURL = inject(ServiceUrlProvider);
  private readonly storage = inject(DeviceStorage);

  /** Oldest first; each change makes a new list. */
  unsent: Unsent[] = [];
  private restored?: Promise<void>;
  private readonly busy = new Set<string>();
  private lastKey = 0;

  constructor() {
    this.chats.own_message.subscribe((message) => this.recognise(message));
    inject(SessionEnd).add(() => {
      this.unsent = [];
      this.restored = undefined;
      this.busy.clear();
    });
  }

  /** Brings back what an earlier run of the app could not send. */
  restore(): Promise<void> {
    return (this.restored ??= this.read());
  }

  of(thread: Pick<ChatThread, 'id'>): Unsent[] {
    return this.unsent.filter(({ thread_id }) => sameValue(thread_id, thread.id));
  }

  hasFailed(thread: ChatThread): boolean {
    return this.of(thread).some(({ state }) => state === 'failed');
  }

  send(thread: ChatThread, content: Pick<ChatMessage, 'type'> & Partial<ChatMessage>, file?: File): void {
    const { code, name } = this.auth.preferences.user;
    const message: ChatMessage = {
      id: null,
      thread_id: thread.id,
      thread_name: thread.name,
      thread_type: thread.type,
      sentAt: new Date(),
      status: 'sent',
      author: file ? `${code} ${name}` : name,
      author_push_id: this.chats.my_push_id,
      text: '',
      customObject: null,
      incoming: false,
      duration: 0,
      base64: '',
      showTime: false,
      ...content,
    };
    // Keys are sorted: they say the order.
    this.lastKey = Math.max(Date.now(), this.lastKey + 1);
    const key = `${this.owner('chat_unsent')}${this.lastKey}`;
    const entry: Unsent = { key, thread_id: thread.id, message, file, state: 'waiting' };
    this.unsent = [...this.unsent, entry];
    void this.keep(entry);
    void this.deliver(thread);
  }

  /** Sends all that the discussion still lacks, in its order. */
  sendAgain(thread: ChatThread): void {
    for (const entry of this.of(thread)) if (entry.state === 'failed') entry.state = 'waiting';
    void this.deliver(thread);
  }

  discard(entry: Unsent): void {
    this.unsent = this.unsent.filter((other) => other !== entry);
    this.storage.remove(entry.key).catch(console.debug);
  }

  async draft(thread: ChatThread): Promise<string> {
    return (await this.storage.get<string>(this.owner('chat_draft') + thread.id).catch(() => null)) ?? '';
  }

  keepDraft(thread: ChatThread, text: string): void {
    const key = this.owner('chat_draft') + thread.id;
    (text ? this.storage.set(key, text) : this.storage.remove(key)).catch(console.debug);
  }

  /** One message of a discussion at a time, so that they arrive in their order. */
  private async deliver(thread: ChatThread): Promise<void> {
    const id = String(thread.id);
    if (this.busy.has(id)) return;
    this.busy.add(id);
    for (;;) {
      const entry = this.of(thread).find(({ state }) => state === 'waiting');
      if (!entry) break;
      entry.state = 'sending';
      try {
        await this.sendEntry(thread, entry);
      } catch (failure) {
        // The session has ended, or the message was there all the same.
        if (this.unsent.includes(entry)) this.fail(thread, entry, failure);
      }
    }
    this.busy.delete(id);
  }

  private async sendEntry(thread: ChatThread, entry: Unsent): Promise<void> {
    if (entry.after !== undefined) {
      await this.history.load(thread);
      // What was cached before the device's unsent messages were read has told nobody.
      const own = (this.chats.discussions[thread.id] ?? []).filter(({ incoming }) => !incoming);
      for (const message of own) this.recognise(message);
      if (this.unsent.includes(entry) && (await this.hasRecording(thread, entry, own))) this.discard(entry);
      if (!this.unsent.includes(entry)) return;
    } else {
      entry.after = this.newestOf(thread);
      await this.keep(entry);
    }
    const { data } = await this.post(thread, entry);
    this.settle(entry, data.id);
    const { message } = entry;
    message.id = data.id;
    if (Number(data.not_sent) === 0) message.status = 'received';
    this.chats.addSent(thread, message);
  }

  private post(thread: ChatThread, { message, file }: Unsent): Promise<Sent> {
    const path = `${discussionPath(thread)}/messages`;
    if (file) return this.server.post(path, formOf(message, file), { timeout: 90_000 });
    const body = {
      message_creation_system: 'mobile 2',
      message_text: message.text,
      message_type: message.type,
      message_object: message.customObject ?? undefined,
      thread_type: thread.type,
      thread_name: thread.name,
    };
    return this.server.post(path, body, { timeout: 20_000 });
  }

  private fail(thread: ChatThread, entry: Unsent, failure: unknown): void {
    const offline = isOffline(failure);
    for (const other of offline ? this.of(thread) : [entry]) other.state = 'failed';
    // The server has said that it doesn't take it: there is no copy to look for.
    if (failure instanceof RequestFailure && failure.status === 200) entry.after = undefined;
    void this.keep(entry);
    if (offline) void this.dialogCtrl.presentToast('NO_NETWORK');
    else this.dialogCtrl.handle_error(failure);
  }

  /** The server has it: by its live copy, which may come before the answer, or by the discussion's history. */
  private recognise(message: ChatMessage): void {
    // Recordings of the same length look alike.
    if (message.type === 'voice') return;
    const same = this.unsent.filter((entry) => mayBe(entry, message));
    const entry = same.find(({ state }) => state === 'sending') ?? same.at(0);
    if (entry) this.settle(entry, Number(message.id));
  }

  /** Only its sound tells a recording from another one. In doubt it is sent twice, which is better than never. */
  private async hasRecording(thread: ChatThread, entry: Unsent, messages: ChatMessage[]): Promise<boolean> {
    if (entry.message.type !== 'voice') return false;
    for (const message of messages.filter((one) => mayBe(entry, one))) {
      const path = `${discussionPath(thread)}/files/${message.id}`;
      const sound = await this.server.file(path, { timeout: 60_000 }).catch(() => undefined);
      if (sound && (await sameBytes(sound, entry.file!))) return true;
    }
    return false;
  }

  /** The server has the entry as this message, which is therefore none of the others. */
  private settle(entry: Unsent, id: number): void {
    this.discard(entry);
    const content = contentOf(entry.message);
    for (const other of this.of({ id: entry.thread_id }).filter(({ message }) => contentOf(message) === content)) {
      other.others = [...(other.others ?? []), Number(id)];
      void this.keep(other);
    }
  }

  private newestOf(thread: ChatThread): number {
    const newest = this.chats.discussions[thread.id]?.at(-1)?.id ?? thread.lastMessage?.id;
    // Of a discussion that nobody has loaded yet every message could be taken for this one.
    return Number(newest ?? (thread.historyMessagesLoaded ? 0 : Infinity));
  }

  /** Each user of each server has their own. */
  private owner(kind: string): string {
    return `${kind} ${this.serviceURL.purl} ${this.auth.preferences.user.user_id} `;
  }

  /** A full device keeps nothing; the message is sent all the same. */
  private async keep(entry: Unsent): Promise<void> {
    if (this.unsent.includes(entry)) await this.storage.set(entry.key, entry).catch(console.debug);
  }

  private async read(): Promise<void> {
    const owner = this.owner('chat_unsent');
    const keys = (await this.storage.keys().catch(() => [])).filter((key) => String(key).startsWith(owner)).sort();
    const stored = await Promise.all(keys.map((key) => this.storage.get<Unsent>(key).catch(() => null)));
    if (owner !== this.owner('chat_unsent')) return;
    const known = new Set(this.unsent.map(({ key }) => key));
    const found = stored.filter((entry) => entry !== null).filter(({ key }) => !known.has(key));
    this.unsent = [...found.map((entry) => ({ ...entry, state: 'failed' as const })), ...this.unsent];
  }
}

function mayBe({ thread_id, after, others, message: own }: Unsent, message: ChatMessage): boolean {
  const id = Number(message.id);
  const isNew = after !== undefined && id > after && !others?.includes(id);
  return isNew && sameValue(thread_id, message.thread_id) && contentOf(own) === contentOf(message);
}

function contentOf({ type, text, customObject: card, duration, base64 }: ChatMessage): string {
  const picture = base64?.split(',').pop();
  return [type, text?.trim(), card?.type, card?.id, Number(duration ?? 0), picture].join('\n');
}

async function sameBytes(one: Blob, other: Blob): Promise<boolean> {
  if (one.size !== other.size) return false;
  const [bytes, others] = await Promise.all([one, other].map(async (blob) => new Uint8Array(await blob.arrayBuffer())));
  return bytes.every((byte, at) => byte === others[at]);
}

/** The server expects every field of the message as text, and the file as a part without a type of its own. */
function formOf(message: ChatMessage, file: File): FormData {
  const form = new FormData();
  const fields = { ...message, sentAt: serverTime(new Date(message.sentAt)), base64: '', customObject: '' };
  for (const [field, value] of Object.entries(fields)) form.append(field, String(value ?? ''));
  form.append('file', new File([file], file.name, { type: 'multipart/form-data' }));
  return form;
}
