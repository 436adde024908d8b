import { Component, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { RefresherCustomEvent } from '@ionic/angular';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { IonSearchbar } from '@ionic/angular/ion-searchbar';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import type { ChatMessage, ChatThread } from '../../../providers/chat';
import { ChatsProvider } from '../../../providers/chats-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { isOffline } from '../../../providers/request-failure';
import { ChatAvatar } from '../chat-avatar';
import { Outbox } from '../outbox';

/** The user's discussions, newest first. */
@Component({
  selector: 'page-chat2-list',
  imports: [SCREEN_PARTS, ChatAvatar, IonBadge, IonRefresher, IonRefresherContent, IonSearchbar, IonToolbar],
  templateUrl: './chat2-list.page.html',
  styleUrl: './chat2-list.page.css',
})
export class Chat2ListPage {
  protected readonly chats = inject(ChatsProvider);
  protected readonly outbox = inject(Outbox);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);

  myInput = '';
  offLine = false;
  isLoading = false;
  /** What the search has found; until then the names that match. */
  private found?: ChatThread[];
  private asked = 0;

  constructor() {
    void this.outbox.restore();
    // A lost connection has come back.
    this.chats.connected.pipe(takeUntilDestroyed()).subscribe(() => (this.offLine = false));
  }

  get rows(): ChatThread[] {
    const { threads } = this.chats;
    if (!this.myInput) return threads;
    const text = this.myInput.toLowerCase();
    const { found } = this;
    return threads.filter((thread) => (found ? found.includes(thread) : thread.name.toLowerCase().includes(text)));
  }

  ionViewWillEnter(): void {
    if (!this.chats.isLive || !this.chats.discussions_loaded) void this.initializeList();
  }

  search(text: string): void {
    this.myInput = text.trim();
    this.found = undefined;
    void this.initializeList();
  }

  async initializeList(): Promise<void> {
    const asked = ++this.asked;
    this.isLoading = true;
    this.offLine = false;
    try {
      const found = await this.chats.loadThreads(this.myInput);
      if (asked === this.asked) this.found = found;
    } catch (failure) {
      if (asked !== this.asked) return;
      this.offLine = isOffline(failure);
      if (!this.offLine) this.dialogCtrl.handle_error(failure);
    } finally {
      if (asked === this.asked) this.isLoading = false;
    }
  }

  async refreshList(event: RefresherCustomEvent): Promise<void> {
    await this.initializeList();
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
