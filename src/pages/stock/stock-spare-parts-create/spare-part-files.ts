import { Component, inject, input } from '@angular/core';
import { AttachmentList } from '../../../components/attachments/attachment-list';
import { CaptureBar } from '../../../components/attachments/capture-bar';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import type { Attachment } from '../../../providers/attachment';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Data, EamServer, MOBILE, Written } from '../../../providers/eam-server';

/** The files of a stored spare part. Each change is on the server at once, and in the very list given. */
@Component({
  selector: 'spare-part-files',
  imports: [SCREEN_PARTS, AttachmentList, CaptureBar],
  template: `
    <ion-list class="block">
      <ion-list-header>{{ 'ATTACHMENTS' | translate }} ({{ attachments().length }})</ion-list-header>
      <attachment-list
        canRename
        canDelete
        [attachments]="attachments()"
        (renameAtt)="renameAtt($event)"
        (deleteAtt)="deleteAtt($event)"
      />
      <ion-item lines="none">
        <capture-bar
          [named]="true"
          [kinds]="['camera', 'library']"
          [target]="{ page: 'sp', id: sp_id() }"
          [attachments]="attachments()"
        />
      </ion-item>
    </ion-list>
  `,
})
export class SparePartFiles {
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);

  readonly sp_id = input.required<number>();
  readonly attachments = input.required<Attachment[]>();

  async renameAtt(attachment: Attachment): Promise<void> {
    const answer = await this.dialogCtrl.stdPrompt('NEW_ATTACHMENT', '', 'OK', 'CANCEL', 'FILENAME');
    const attachment_basename = answer && answer.inputted_text.trim();
    if (!attachment_basename) return;
    await this.attempt(async () => {
      await this.server.patch(`${MOBILE}/files/attachments/${attachment.id}`, { attachment_basename });
      attachment.name = `${attachment_basename}.${attachment.ext}`;
      void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
    });
  }

  async deleteAtt(attachment: Attachment): Promise<void> {
    if (!(await this.dialogCtrl.stdConfirm('CONFIRM', 'ARE_YOU_SURE', 'OK', 'CANCEL'))) return;
    const attachments = this.attachments();
    await this.attempt(async () => {
      const { data } = await this.server.delete<Data<Written>>(`${MOBILE}/files/attachments/${attachment.id}`);
      const at = attachments.findIndex(({ id }) => id === attachment.id);
      if (Number(data.rowCount) !== 0 && at >= 0) attachments.splice(at, 1);
    });
  }

  /** Several changes may be under way. */
  private async attempt(change: () => Promise<void>): Promise<void> {
    await change().catch((failure: unknown) => this.dialogCtrl.handle_error(failure));
  }
}
