import { Component, inject, viewChild } from '@angular/core';
import { IonInput } from '@ionic/angular/ion-input';
import { RichText } from '../../../components/rich-text/rich-text';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { DeviceInfo } from '../../../platform/device-info';
import { Action } from '../../../providers/action';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Draft } from '../../../providers/draft';
import { Data, EamServer, Written } from '../../../providers/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { Direction, pageParams } from '../../../providers/navigation/open-page';
import { ERROR_MESSAGES, ErrorMessage } from '../error-message';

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
  protected readonly navigation = inject(Navigation);
  private readonly isAndroid = inject(DeviceInfo).isAndroid;
  private readonly text = viewChild.required(IonInput);

  /** The stored message that the form changes; none while it makes a new one. */
  private id = pageParams<{ id: number }>().id;
  readonly message = new Draft<ErrorMessageForm>({ error_message: '', error_message_description: '' });
  /** A message to change has to be there before it can be changed. */
  ready = !this.isStored;
  private readonly loading = new Action();
  readonly saving = new Action();

  constructor() {
    if (this.isStored) void this.loadErrorMessage();
  }

  get isStored(): boolean {
    return this.id != null;
  }

  ionViewDidEnter(): void {
    if (this.isAndroid && !this.isStored) void this.text().setFocus();
  }

  async loadErrorMessage(): Promise<void> {
    await this.loading.run(async () => {
      const { data } = await this.server.get<Data<{ item: ErrorMessage }>>(`${ERROR_MESSAGES}/${this.id}`);
      const { error_message, error_message_description } = data.item;
      this.message.load({ error_message, error_message_description });
      this.ready = true;
    }, 'LOADING');
  }

  async saveMessage(): Promise<void> {
    if (!this.ready || !this.message.value.error_message) return;
    await this.saving.run(async () => {
      const saved = this.message.saving();
      const done = this.isStored ? 'SUCCESSFULLY_UPDATED' : 'SUCCESSFULLY_SAVED';
      if (this.isStored) {
        await this.server.put(`${ERROR_MESSAGES}/${this.id}`, this.message.value);
      } else {
        const { data } = await this.server.post<Data<Written>>(`${ERROR_MESSAGES}/`, this.message.value);
        this.id = data.id;
      }
      saved();
      await this.dialogCtrl.presentToast(done);
    });
  }

  canLeave(direction: Direction): boolean | Promise<boolean> {
    return this.dialogCtrl.mayLeave(direction, this.message.changed);
  }
}
