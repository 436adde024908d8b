/** What a chat message carries to open a record. */
export interface ChatCard {
  type: 'wo' | 'asset' | 'sp';
  id: number | string;
  content: string;
}

export interface ChatMessage {
  /** Null until the server has taken a message written here; ids grow with time within a discussion. */
  id: number | null;
  thread_id: number | string | null;
  thread_name: string;
  thread_type: string | null;
  sentAt: string | Date;
  status: 'sent' | 'received' | 'read';
  author: string | null;
  author_push_id: string | null;
  text: string;
  type: 'text' | 'image' | 'voice' | 'custom' | null;
  customObject: ChatCard | null;
  incoming: boolean;
  /** Of a voice message, in seconds. */
  duration: number;
  base64: string;
  showTime: boolean;
}

export interface ChatThread {
  id: number | string;
  name: string;
  type: string;
  base64: string;
  lastMessage?: ChatMessage;
  unReadMsgCount: number;
  /** The page of older history loaded last. */
  page: number;
  /** Nothing is missing between the cached messages and now. */
  historyMessagesLoaded?: boolean;
  /** After a lost connection: the newest message before it. What follows may have gaps. */
  loadedUpTo?: number;
  /** The cached messages go back to the first. */
  hasBeginning?: boolean;
}

/** Tells a message's author how far it has come. */
export interface ReadReceipt {
  message_id: number | string;
  thread_id: number | string;
  author_push_id: string;
  status: 'received' | 'read';
}

/** What a device remembers for one user: the unread total, and the newest messages read, by discussion. */
export interface ChatMemory {
  totalUnreadCount: number;
  message_opened: Record<string, number>;
  message_sent: Record<string, number>;
}
