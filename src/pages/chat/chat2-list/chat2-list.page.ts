import { Component, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { RefresherCustomEvent } from '@ionic/angular';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { SearchBar } from '../../../components/paged-list/search-bar';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { SignsOut } from '../../../components/signs-out';
import type { ChatMessage, ChatThread } from '../../../providers/chat/chat';
import { ChatsProvider } from '../../../providers/chat/chats-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import type { Opening } from '../../../providers/navigation/pages';
import { ChatAvatar } from '../chat-avatar';
import { ChatOutbox } from '../chat-outbox';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    Chat2ListPage: Opening;
  }
}

/** The user's discussions, newest first. */
@Component({
  selector: 'page-chat2-list',
  imports: [SCREEN_PARTS, ChatAvatar, IonBadge, IonRefresher, IonRefresherContent, SearchBar, SignsOut],
  templateUrl: './chat2-list.page.html',
  styleUrl: './chat2-list.page.css',
})
export class Chat2ListPage {
  protected readonly chats = inject(ChatsProvider);
  protected readonly outbox = inject(ChatOutbox);
  private readonly navigation = inject(Navigation);

  myInput = '';
  /** What the last search has found; until then the names that match. */
  readonly found = new LoadedRecord(() => this.chats.loadThreads(this.myInput));

  constructor() {
    void this.outbox.restore();
    this.chats.connected.pipe(takeUntilDestroyed()).subscribe(() => {
      if (this.found.failure) void this.found.load();
    });
  }

  get rows(): ChatThread[] {
    const { threads } = this.chats;
    if (!this.myInput) return threads;
    const text = this.myInput.toLowerCase();
    const found = this.found.value;
    return threads.filter((thread) => (found ? found.includes(thread) : thread.name.toLowerCase().includes(text)));
  }

  ionViewWillEnter(): void {
    if (!this.chats.isLive || !this.chats.discussions_loaded) void this.found.load();
  }

  search(text: string): void {
    this.myInput = text.trim();
    this.found.value = undefined;
    void this.found.load();
  }

  async refreshList(event: RefresherCustomEvent): Promise<void> {
    await this.found.load();
    await event.target.complete();
  }

  /** The text of a link card. */
  getCustomContent({ customObject }: ChatMessage): string {
    if (!customObject) return '';
    return typeof customObject === 'object' ? customObject.content : '-';
  }

  getItem({ id }: ChatThread): void {
    void this.navigation.push('Chat2DiscussionPage', { id });
  }

  goGroupCreatePage(): void {
    void this.navigation.push('Chat2CreatePage');
  }
}
