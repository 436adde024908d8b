import { Component, inject, OnDestroy, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { RefresherCustomEvent } from '@ionic/angular';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import type { ChatMessage, ChatThread } from '../../../providers/chat/chat';
import { ChatsProvider, discussionPath } from '../../../providers/chat/chats-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { ChatHistory } from '../chat-history';
import { Composer } from '../composer';
import { MessageBubble } from '../message-bubble';
import { MessageScroller } from '../message-scroller';
import { ChatOutbox, Unsent } from '../chat-outbox';
import { VoicePlayer } from '../voice-player';

/** Where no messages arrive by themselves, the open discussion asks for them. */
const POLL_PERIOD = 15_000;

declare module '../../../providers/navigation/pages' {
  interface Pages {
    Chat2DiscussionPage: Opening<Pick<ChatThread, 'id'>>;
  }
}

/** One discussion: what was written, and what the user writes. */
@Component({
  selector: 'page-chat2-discussion',
  imports: [SCREEN_PARTS, Composer, IonRefresher, IonRefresherContent, MessageBubble, MessageScroller],
  templateUrl: './chat2-discussion.page.html',
  styleUrl: './chat2-discussion.page.css',
})
export class Chat2DiscussionPage implements OnDestroy {
  private readonly actionSheets = inject(ActionSheetController);
  private readonly chats = inject(ChatsProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly history = inject(ChatHistory);
  private readonly navigation = inject(Navigation);
  private readonly outbox = inject(ChatOutbox);
  private readonly server = inject(EamServer);
  private readonly id = pageParams<'Chat2DiscussionPage'>().id;
  private readonly scroller = viewChild<MessageScroller<ChatMessage>>('scroller');
  private readonly composer = viewChild(Composer);

  /** Stays the same record, whatever other discussion is opened while an answer is on its way. */
  thread?: ChatThread;
  readonly player = new VoicePlayer();
  /** The discussion with its newest messages. */
  readonly messages = new LoadedRecord(() => this.loadMessages());

  private isShown = false;
  private loadingOlder?: Promise<void>;
  private olderFailed = false;
  private all: { cached?: ChatMessage[]; unsent?: Unsent[]; rows: ChatMessage[] } = { rows: [] };

  private readonly poll = setInterval(() => {
    if (!this.chats.isLive) void this.catchUp();
  }, POLL_PERIOD);
  private readonly woken = () => {
    if (this.isShown) this.chats.setUnreadMessages();
  };

  constructor() {
    this.chats.connected.pipe(takeUntilDestroyed()).subscribe(() => void this.catchUp());
    document.addEventListener('visibilitychange', this.woken);
  }

  ngOnDestroy(): void {
    clearInterval(this.poll);
    document.removeEventListener('visibilitychange', this.woken);
    this.player.stop();
  }

  /** What the server has, then what it doesn't have yet. */
  get rows(): ChatMessage[] {
    const cached = this.thread && this.chats.discussions[this.thread.id];
    const { unsent } = this.outbox;
    if (this.thread && (cached !== this.all.cached || unsent !== this.all.unsent)) {
      const rows = [...(cached ?? []), ...this.outbox.of(this.thread).map(({ message }) => message)];
      this.all = { cached, unsent, rows };
    }
    return this.all.rows;
  }

  unsentOf(message: ChatMessage): Unsent | undefined {
    return message.id === null ? this.outbox.unsent.find((entry) => entry.message === message) : undefined;
  }

  ionViewWillEnter(): void {
    this.isShown = true;
    void this.open();
  }

  /** What arrives from now on is unread, also while a record or the group's members cover the discussion. */
  ionViewWillLeave(): void {
    this.isShown = false;
    if (this.thread) this.chats.closeThread(this.thread);
    void this.composer()?.cancelRecord();
    this.player.stop();
  }

  /** Runs by itself when the user comes near the oldest message; pulling down asks again. */
  async load_one_more_page(refresher?: RefresherCustomEvent): Promise<void> {
    const { thread } = this;
    const isWanted = thread && (refresher || (!thread.hasBeginning && !this.olderFailed));
    if (isWanted && !this.messages.busy) {
      this.loadingOlder ??= this.loadOlder(thread);
      await this.loadingOlder;
    }
    await refresher?.target.complete();
  }

  openCustomObject({ customObject }: ChatMessage): void {
    if (!customObject) return;
    const { type, id } = customObject;
    if (type === 'wo') void this.navigation.push('WoExecutePage', { wo_id: Number(id) });
    if (type === 'asset') void this.navigation.push('AssetRegisterPage', { code: String(id) });
    if (type === 'sp') void this.navigation.push('StockSparePartsPage', { code: String(id) });
  }

  viewFullScreen({ base64 }: ChatMessage): void {
    void this.navigation.openModal('ModalImageViewer64Page', { base64 });
  }

  async onVoiceMessageContent(message: ChatMessage): Promise<void> {
    const file = this.unsentOf(message)?.file;
    const path = `${discussionPath(this.thread!)}/files/${message.id}`;
    try {
      await this.player.toggle(message, async () => file ?? this.server.file(path, { timeout: 60_000 }));
    } catch (failure) {
      this.dialogCtrl.handle_error(failure);
    }
  }

  openGroupMemberModal(thread: ChatThread): void {
    void this.navigation.push('Chat2GroupPage', thread);
  }

  async presentPopover(thread: ChatThread): Promise<void> {
    const report = () => void this.navigation.openModal('Chat2ReportPage', thread);
    const sheet = await this.actionSheets.create({
      buttons: [
        { text: this.dialogCtrl.text('CHAT_P.REPORT'), role: 'destructive', handler: report },
        { text: this.dialogCtrl.text('CANCEL'), role: 'cancel' },
      ],
    });
    await sheet.present();
  }

  sendAgain(): void {
    this.outbox.sendAgain(this.thread!);
  }

  async discard(entry: Unsent): Promise<void> {
    if (await this.dialogCtrl.stdConfirm('DELETE', 'ARE_YOU_SURE', 'DELETE', 'CANCEL')) this.outbox.discard(entry);
  }

  showEnd(): void {
    // The message joins the rows with the next drawing.
    setTimeout(() => this.scroller()?.toEnd());
  }

  private async open(): Promise<void> {
    await this.outbox.restore();
    const thread = (this.thread ??= this.chats.findThread(this.id));
    if (!this.isShown) return;
    if (thread) this.chats.openThread(thread);
    // What the device has is there at once, whatever becomes of the rest.
    if (this.rows.length) this.messages.value = thread;
    if (this.chats.isLive && thread?.historyMessagesLoaded) this.chats.setUnreadMessages();
    else await this.messages.load();
  }

  private async loadMessages(): Promise<ChatThread> {
    const thread = (this.thread ??= await this.findThread());
    await this.history.load(thread);
    if (this.isShown) {
      this.chats.openThread(thread);
      this.chats.setUnreadMessages();
    }
    return thread;
  }

  /** A notification opens discussions that the list may not hold. */
  private async findThread(): Promise<ChatThread> {
    await this.chats.loadThreads();
    return this.chats.findThread(this.id) ?? this.history.find(this.id);
  }

  /** In the background: nobody has asked for it. */
  private async catchUp(): Promise<void> {
    const { thread } = this;
    if (!thread || !this.isShown || this.messages.busy) return;
    await this.history.load(thread).then(
      () => this.isShown && this.chats.setUnreadMessages(),
      (failure) => console.debug('No new messages', failure),
    );
  }

  private async loadOlder(thread: ChatThread): Promise<void> {
    try {
      await this.history.loadOlder(thread);
      this.olderFailed = false;
    } catch (failure) {
      this.olderFailed = true;
      this.dialogCtrl.handle_error(failure);
    } finally {
      this.loadingOlder = undefined;
    }
  }
}
