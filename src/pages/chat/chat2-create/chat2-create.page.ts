import { Component, inject } from '@angular/core';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { PagedList } from '../../../components/paged-list/paged-list';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import type { ChatThread } from '../../../providers/chat/chat';
import { ChatsProvider, discussionPath, DISCUSSIONS } from '../../../providers/chat/chats-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { API, Data, EamServer, Items } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { sameValue } from '../../../providers/same-value';
import { LOOKUP, SentOnce } from '../../../providers/server/sent-once';
import { ChatAvatar } from '../chat-avatar';

interface Account {
  id: number;
  code: string;
  name: string;
  role: string;
  base64?: string;
}

interface Chosen {
  users_id: number[];
  discussion_group_name: string;
}

interface Created {
  result: string;
  id: ChatThread['id'];
  name: string;
  base64: string;
}

declare module '../../../providers/navigation/pages' {
  interface Pages {
    Chat2CreatePage: Opening<{ thread?: ChatThread }>;
  }
}

/** Chooses people: for a new discussion, or to join a group. */
@Component({
  selector: 'page-chat2-create',
  imports: [SCREEN_PARTS, ChatAvatar, IonCheckbox],
  templateUrl: './chat2-create.page.html',
  styleUrl: './chat2-create.page.css',
})
export class Chat2CreatePage {
  private readonly chats = inject(ChatsProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly server = inject(EamServer);
  /** The group that the people are to join. */
  private readonly group = pageParams<'Chat2CreatePage'>().thread;

  /** In the order in which they were chosen; outlives a new search. */
  selections: Account[] = [];
  readonly saving = new Action();

  /** Two people have one discussion at most anyway. */
  private readonly creation = new SentOnce(
    'id',
    async ({ users_id }: Chosen) => (users_id.length < 2 ? [] : this.chats.loadThreads()),
    (added, chosen) => this.findGroup(added, chosen),
  );

  readonly usersNotMe = new PagedList<Account>({
    load: async (p, q) => {
      const query = { p, not_me: 1, q };
      const path = `${API}/collaboration/accounts_v2`;
      return (await this.server.get<Items<Account>>(path, { query, timeout: 10_000 })).data.items;
    },
  });

  constructor() {
    void this.usersNotMe.initializeList();
  }

  /** A new discussion is made of those who were chosen at the tap. */
  protected get isLocked(): boolean {
    return this.saving.busy && !this.group;
  }

  isChecked({ id }: Account): boolean {
    return this.selections.some((chosen) => sameValue(chosen.id, id));
  }

  selectCheckbox(checked: boolean, account: Account): void {
    const others = this.selections.filter(({ id }) => !sameValue(id, account.id));
    this.selections = checked ? [...others, account] : others;
  }

  async finishSelection(): Promise<void> {
    if (!this.selections.length) return;
    if (this.selections.length === 1 || this.group) return this.createDiscussion();
    const answer = await this.dialogCtrl.stdPrompt(
      'CHAT_P.GROUP_NAME',
      'CHAT_P.DIALOG.NEED_INPUT_GROUP_NAME',
      'CONFIRM',
      'CANCEL',
    );
    if (answer) await this.createDiscussion(answer.inputted_text);
  }

  async createDiscussion(discussion_group_name = ''): Promise<void> {
    const users_id = this.selections.map(({ id }) => id);
    if (this.group) {
      const path = `${discussionPath(this.group)}/members`;
      const added = await this.saving.run(() => this.server.put(path, { users_id }, { timeout: 20_000 }));
      if (!added) return;
      // Whoever was chosen meanwhile has yet to join.
      this.selections = this.selections.filter(({ id }) => !users_id.includes(id));
      if (!this.selections.length) await this.navigation.closePage(this);
      return;
    }
    const body = { users_id, discussion_group_name };
    const post = async () => (await this.server.post<Data<Created>>(DISCUSSIONS, body, { timeout: 20_000 })).data;
    const created = await this.saving.run(() => this.creation.send(body, post));
    if (!created) return;
    const { result, id, name, base64 } = created;
    const isGroup = users_id.length > 1;
    if (result === 'inserted') {
      this.chats.addThread({ id, name, type: isGroup ? 'group' : 'single', base64: isGroup ? '' : base64 });
    }
    const isHere = this.navigation.isOnTop(this);
    await this.navigation.closePage(this);
    // Whoever chooses people wants to write to them; with some there is a discussion already.
    if (id && isHere) await this.navigation.push('Chat2DiscussionPage', { id });
  }

  /** A group that the server has made although its answer was lost. */
  private async findGroup(
    added: ChatThread[],
    { users_id, discussion_group_name }: Chosen,
  ): Promise<Created | undefined> {
    for (const { id, name, type, lastMessage } of added) {
      const isOther = type !== 'group' || lastMessage;
      if (isOther || (discussion_group_name && name !== discussion_group_name)) continue;
      type Members = Data<{ items: unknown[]; am_owner: number }>;
      const { data } = await this.server.get<Members>(`${discussionPath({ id })}/groups`, LOOKUP);
      const isOwn = Number(data.am_owner) === 1 && data.items.length === users_id.length + 1;
      if (isOwn) return { result: 'found', id, name, base64: '' };
    }
    return undefined;
  }
}
