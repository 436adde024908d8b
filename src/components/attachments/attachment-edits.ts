import { inject, Injectable } from '@angular/core';
import { Action } from '../../providers/action';
import type { Attachment } from '../../providers/attachment';
import { DialogProvider } from '../../providers/dialog-provider';
import { API, Data, EamServer, Written } from '../../providers/eam-server';

const ATTACHMENTS = `${API}/files/attachments`;

/** Names files on the server anew, and deletes them. */
@Injectable({ providedIn: 'root' })
export class AttachmentEdits {
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly changing = new Action();

  async renameAtt(attachment: Attachment): Promise<void> {
    const answer = await this.dialogCtrl.stdPrompt('ATTACHMENT', 'FILENAME', 'OK', 'CANCEL');
    if (!answer) return;
    await this.changing.run(async () => {
      const value = answer.inputted_text;
      await this.server.patch(`${ATTACHMENTS}/${attachment.id}`, { value });
      attachment.name = value;
      void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
    });
  }

  /** Takes the file out of its record's list, too. */
  async deleteAtt(attachment: Attachment, attachments: Attachment[]): Promise<void> {
    await this.changing.run(async () => {
      const { data } = await this.server.delete<Data<Written>>(`${ATTACHMENTS}/${attachment.id}`);
      const at = attachments.findIndex(({ id }) => id === attachment.id);
      if (Number(data.rowCount) !== 0 && at >= 0) attachments.splice(at, 1);
    });
  }
}
