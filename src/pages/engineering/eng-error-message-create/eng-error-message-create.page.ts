import { Component, inject, viewChild } from '@angular/core';
import { TextRow } from '../../../components/form/text-row';
import { LoadedForm } from '../../../components/load-state/loaded-form';
import { RichText } from '../../../components/rich-text/rich-text';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { DeviceInfo } from '../../../platform/device-info';
import { Action } from '../../../providers/action';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Draft } from '../../../providers/draft';
import { Data, EamServer, Written } from '../../../providers/server/eam-server';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { ERROR_MESSAGES, ErrorMessage, newErrorMessage } from '../error-message';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    /** Without an id it makes a new message. */
    EngErrorMessageCreatePage: Opening<{ id?: number }>;
  }
}

type ErrorMessageForm = Pick<ErrorMessage, 'error_message' | 'error_message_description'>;

/** Adds an error message to the catalogue, or changes one. */
@Component({
  selector: 'page-eng-error-message-create',
  imports: [SCREEN_PARTS, RichText],
  templateUrl: './eng-error-message-create.page.html',
})
export class EngErrorMessageCreatePage {
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly isAndroid = inject(DeviceInfo).isAndroid;
  private readonly text = viewChild<TextRow<string>>('text');

  /** The stored message that the form changes; none while it makes a new one. */
  private id = pageParams<'EngErrorMessageCreatePage'>().id;
  readonly saving = new Action();
  private readonly newMessage = newErrorMessage();
  readonly record = new LoadedForm<ErrorMessageForm>(
    async () => {
      const { data } = await this.server.get<Data<{ item: ErrorMessage }>>(`${ERROR_MESSAGES}/${this.id}`);
      const { error_message, error_message_description } = data.item;
      return { error_message, error_message_description };
    },
    () => `error message ${this.id}`,
  );

  constructor() {
    if (this.isStored) void this.record.load();
    else this.record.value = new Draft<ErrorMessageForm>({ error_message: '', error_message_description: '' });
  }

  get isStored(): boolean {
    return this.id !== undefined;
  }

  ionViewDidEnter(): void {
    if (this.isAndroid && !this.isStored) void this.text()?.setFocus();
  }

  async saveMessage(): Promise<void> {
    const message = this.record.value;
    if (!message?.value.error_message) return;
    await this.saving.run(async () => {
      if (this.isStored) {
        await this.record.save((item) => this.server.put(`${ERROR_MESSAGES}/${this.id}`, item));
        await this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
      } else {
        const sent = { ...message.value };
        const saved = message.saving();
        const post = async () => {
          const { data } = await this.server.post<Data<Written>>(`${ERROR_MESSAGES}/`, sent);
          return { error_message_id: data.id };
        };
        const { error_message_id } = await this.newMessage.send(sent, post, (stored) =>
          this.server.put(`${ERROR_MESSAGES}/${stored.error_message_id}`, sent),
        );
        this.id = error_message_id;
        saved();
        await this.dialogCtrl.presentToast('SUCCESSFULLY_SAVED');
      }
    });
  }
}
