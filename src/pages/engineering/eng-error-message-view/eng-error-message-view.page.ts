import { Component, inject } from '@angular/core';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import type { ValueRow } from '../../../components/value-rows';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { Data, EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { RIGHTS } from '../../../providers/records/site-config';
import { ERROR_MESSAGES, ErrorMessage } from '../error-message';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    EngErrorMessageViewPage: Opening<{ id: number }>;
  }
}

/** A work order in which the message was seen. */
interface ErrorMessageWorkOrder {
  id: number;
  name: string;
  asset_code: string;
  asset_name: string;
  time: string;
}

/** One error message, and the work orders that used it. */
@Component({
  selector: 'page-eng-error-message-view',
  imports: [SCREEN_PARTS],
  templateUrl: './eng-error-message-view.page.html',
})
export class EngErrorMessageViewPage {
  private readonly server = inject(EamServer);
  private readonly navigation = inject(Navigation);
  private readonly auth = inject(AuthProvider);
  private readonly id = pageParams<'EngErrorMessageViewPage'>().id;
  readonly ur_05 = this.auth.getUserRight(RIGHTS.error_messages);

  readonly record = new LoadedRecord(async () => {
    type Reply = Data<{ item: ErrorMessage; wo_history: ErrorMessageWorkOrder[] }>;
    return (await this.server.get<Reply>(`${ERROR_MESSAGES}/${this.id}`)).data;
  });

  /** Also brings what the form has changed. */
  ionViewWillEnter(): void {
    void this.record.load();
  }

  protected rows(message: ErrorMessage): ValueRow[] {
    return [
      ['CREATION_TIME', this.auth.convertTime(message.error_message_creation_time)],
      ['CREATOR', message.error_message_creator],
      ['LAST_UPDATE_TIME', this.auth.convertTime(message.error_message_last_update_time)],
      ['UPDATER', message.error_message_updater],
    ];
  }

  editError(): void {
    void this.navigation.push('EngErrorMessageCreatePage', { id: this.id });
  }

  showDetail({ id, name }: ErrorMessageWorkOrder): void {
    void this.navigation.push('WoHistoryPage', { wo_id: id, wo_name: name });
  }
}
