import { Component, inject } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { SwipeRow } from '../../../components/swipe-row/swipe-row';
import type { ChatThread } from '../../../providers/chat/chat';
import { discussionPath } from '../../../providers/chat/chats-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Data, EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { ChatAvatar } from '../chat-avatar';

interface Member {
  discussion_group_id: number;
  employee_code: string;
  employee_name: string;
  base64: string;
  isOwner: boolean;
}

declare module '../../../providers/navigation/pages' {
  interface Pages {
    Chat2GroupPage: Opening<ChatThread>;
  }
}

/** Who belongs to a group. Its owner names it and says who belongs to it. */
@Component({
  selector: 'page-chat2-group',
  imports: [SCREEN_PARTS, ChatAvatar, IonBadge, SwipeRow],
  templateUrl: './chat2-group.page.html',
})
export class Chat2GroupPage {
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly server = inject(EamServer);
  /** The very record of the discussion: it shows its new name everywhere. */
  readonly data = pageParams<'Chat2GroupPage'>();

  am_owner = false;
  discussion_group_name = '';
  /** The name as the server has it. */
  private storedName = '';

  readonly members = new LoadedRecord(async () => {
    const { storedName } = this;
    type Reply = Data<{ items: Member[]; am_owner: number; discussion_group_name: string }>;
    const { data } = await this.server.get<Reply>(`${discussionPath(this.data)}/groups`);
    this.am_owner ||= Number(data.am_owner) === 1;
    // What the user has typed or saved in the meantime is newer.
    if (this.storedName === storedName && this.discussion_group_name === storedName) {
      this.discussion_group_name = this.storedName = data.discussion_group_name;
    }
    return data.items;
  });

  /** The picker above may have added members. */
  ionViewWillEnter(): void {
    void this.members.load();
  }

  async saveGroupname(): Promise<void> {
    if (!this.am_owner) return;
    const value = this.discussion_group_name;
    try {
      await this.server.patch(
        discussionPath(this.data),
        { field: 'discussion_group_name', value },
        { timeout: 20_000 },
      );
      this.data.name = this.storedName = value;
      void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
    } catch (failure) {
      this.dialogCtrl.handle_error(failure);
    }
  }

  async deleteEmployee(member: Member): Promise<void> {
    const { discussion_group_id: id } = member;
    const isDone = await this.members.change({
      send: () => this.server.delete(`${discussionPath(this.data)}/groups/${id}`, { timeout: 20_000 }),
      about: (members) => members.find(({ discussion_group_id }) => discussion_group_id === id),
      deletes: true,
    });
    if (isDone) void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
  }

  addMember(): void {
    void this.navigation.push('Chat2CreatePage', { thread: this.data });
  }
}
