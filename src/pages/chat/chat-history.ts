import { inject, Injectable } from '@angular/core';
import type { ChatMessage, ChatThread } from '../../providers/chat/chat';
import { ChatsProvider, discussionPath } from '../../providers/chat/chats-provider';
import { Data, EamServer, QueryValue } from '../../providers/server/eam-server';

type Page = Data<{ items: ChatMessage[]; pageIndex: number }>;

/** So many pages are fetched to close a gap; a longer one begins the discussion's cache anew. */
const LONGEST_GAP = 5;

/** Fetches the messages of discussions into the cache. */
@Injectable({ providedIn: 'root' })
export class ChatHistory {
  private readonly chats = inject(ChatsProvider);
  private readonly server = inject(EamServer);

  /** The newest messages, and those that were missed before them. */
  async load(thread: ChatThread): Promise<void> {
    const { connections } = this.chats;
    const { loadedUpTo } = thread;
    let { items } = await this.ask(thread);
    let messages = items;
    const hasGap = () => loadedUpTo !== undefined && items.length > 0 && Number(messages[0].id) > loadedUpTo;
    let p = 1;
    for (; hasGap() && p < LONGEST_GAP; p++) {
      ({ items } = await this.ask(thread, { p: p + 1, last_message_id: messages[0].id }));
      messages = [...items, ...messages];
    }
    if (hasGap()) {
      this.chats.dropMessages(thread, loadedUpTo!);
      thread.page = p;
      thread.hasBeginning = false;
    }
    this.chats.addMessages(thread.id, messages);
    if (connections !== this.chats.connections) return;
    thread.historyMessagesLoaded = true;
    thread.loadedUpTo = undefined;
  }

  /** The page before the oldest message. */
  async loadOlder(thread: ChatThread): Promise<void> {
    const oldest = this.chats.discussions[thread.id]?.at(0);
    if (!oldest) return;
    const { items, pageIndex } = await this.ask(thread, { p: thread.page + 1, last_message_id: oldest.id });
    thread.page = Number(pageIndex);
    thread.hasBeginning = !items.length;
    this.chats.addMessages(thread.id, items);
  }

  /** A discussion that isn't among those listed, by what its messages say of it. */
  async find(id: ChatThread['id']): Promise<ChatThread> {
    const { items } = await this.ask({ id });
    const lastMessage = items.at(-1);
    const { thread_name: name = '', thread_type = '' } = lastMessage ?? {};
    const thread = this.chats.addThread({ id, name, type: thread_type ?? '', base64: '' });
    this.chats.addMessages(id, items);
    return Object.assign(thread, { lastMessage, hasBeginning: false });
  }

  private async ask(thread: Pick<ChatThread, 'id'>, query: Record<string, QueryValue> = {}): Promise<Page['data']> {
    return (await this.server.get<Page>(discussionPath(thread), { query, timeout: 10_000 })).data;
  }
}
