import { Component, inject } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { AuthProvider } from '../../../providers/auth-provider';
import { Data, EamServer } from '../../../providers/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import { ERROR_MESSAGES, ErrorMessage, newErrorMessage } from '../error-message';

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
  private readonly param_message = pageParams<{ id: number }>();
  private readonly loading = new Action();
  readonly ur_05 = inject(AuthProvider).getUserRight(5);

  message = newErrorMessage();
  wos: ErrorMessageWorkOrder[] = [];

  /** Also brings what the form has changed. */
  ionViewWillEnter(): void {
    void this.loadErrorMessage();
  }

  async loadErrorMessage(): Promise<void> {
    const { id } = this.param_message;
    if (id == null) return;
    await this.loading.run(async () => {
      type Reply = Data<{ item: ErrorMessage; wo_history: ErrorMessageWorkOrder[] }>;
      const { data } = await this.server.get<Reply>(`${ERROR_MESSAGES}/${encodeURIComponent(id)}`);
      this.message = data.item;
      this.wos = data.wo_history;
    }, 'LOADING');
  }

  editError(id: number | ''): void {
    if (id !== '') void this.navigation.push('EngErrorMessageCreatePage', { id });
  }

  showDetail({ id, name }: ErrorMessageWorkOrder): void {
    void this.navigation.push('WoHistoryPage', { wo_id: id, wo_name: name });
  }
}
