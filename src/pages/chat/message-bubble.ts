import { Component, inject, input, output } from '@angular/core';
import { SCREEN_PARTS } from '../../components/screen-parts';
import type { ChatCard, ChatMessage, ChatThread } from '../../providers/chat/chat';
import { ChatsProvider } from '../../providers/chat/chats-provider';
import { ChatAvatar } from './chat-avatar';
import type { Unsent } from './chat-outbox';
import { pictureOf } from './picture-of';

const CARDS: Record<string, { icon: string; label: string } | undefined> = {
  wo: { icon: 'build', label: 'WORK_ORDER' },
  asset: { icon: 'cube', label: 'ASSET' },
  sp: { icon: 'bearing', label: 'SPARE_PART' },
};

/** One message. What others have written is shown as text, and never outside of its bubble. */
@Component({
  selector: 'message-bubble',
  imports: [SCREEN_PARTS, ChatAvatar],
  templateUrl: './message-bubble.html',
  styleUrl: './message-bubble.css',
  host: { '[class.own]': '!message().incoming' },
})
export class MessageBubble {
  protected readonly chats = inject(ChatsProvider);

  readonly message = input.required<ChatMessage>();
  readonly thread = input.required<ChatThread>();
  /** Of a message that the server doesn't have yet. */
  readonly unsent = input<Unsent>();
  readonly isLast = input(false);
  /** Of a voice message. */
  readonly isPlaying = input(false);

  readonly playVoice = output();
  readonly viewPicture = output();
  readonly openCard = output();
  readonly sendAgain = output();
  readonly discard = output();

  protected readonly pictureOf = pictureOf;

  protected card(): (ChatCard & { icon: string; label: string }) | undefined {
    const { customObject } = this.message();
    const look = CARDS[customObject?.type ?? ''];
    return look && { ...customObject!, ...look };
  }

  /** A longer message has a longer bubble. */
  protected width(): string {
    return `${80 + 4 * Math.min(30, Number(this.message().duration) || 0)}px`;
  }

  /** Between two people only, and only of the last message. */
  protected state(): string {
    const message = this.message();
    if (!this.isLast() || message.incoming || this.unsent() || this.thread().type !== 'single') return '';
    if (this.chats.isMessageRead(message)) return 'CHAT_P.READ';
    return message.status === 'received' ? 'CHAT_P.RECEIVED' : 'CHAT_P.SENT';
  }
}
