import { Component, inject } from '@angular/core';
import { PagedList } from '../../../components/paged-list/paged-list';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { Data, EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import type { Opening } from '../../../providers/navigation/pages';
import { RIGHTS } from '../../../providers/records/site-config';
import { ERROR_MESSAGES } from '../error-message';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    EngErrorMessageListPage: Opening;
  }
}

interface ErrorMessageRow {
  id: number;
  name: string;
}

/** The searchable catalogue of equipment error messages. */
@Component({
  selector: 'page-eng-error-message-list',
  imports: [SCREEN_PARTS],
  templateUrl: './eng-error-message-list.page.html',
})
export class EngErrorMessageListPage {
  private readonly server = inject(EamServer);
  private readonly navigation = inject(Navigation);
  readonly ur_05 = inject(AuthProvider).getUserRight(RIGHTS.error_messages);

  /** What the server lets the user do with the messages; comes with each first page. */
  user_right = 0;

  readonly messages = new PagedList<ErrorMessageRow>({
    load: (page, text) => this.load(page, text),
    offlineWhen: 'network',
  });

  /** The view and the form may have changed a message. */
  ionViewWillEnter(): void {
    void this.messages.updateList();
  }

  openMessage(message: ErrorMessageRow): void {
    void this.navigation.push('EngErrorMessageViewPage', message);
  }

  newMessage(): void {
    void this.navigation.push('EngErrorMessageCreatePage');
  }

  private async load(page: number, q: string): Promise<ErrorMessageRow[]> {
    type Reply = Data<{ items: ErrorMessageRow[]; user_right: number }>;
    const { data } = await this.server.get<Reply>(ERROR_MESSAGES, { query: { p: page, q }, timeout: 10_000 });
    if (page === 1) this.user_right = data.user_right;
    return data.items;
  }
}
