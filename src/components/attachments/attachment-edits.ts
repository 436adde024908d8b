import { inject, Injectable } from '@angular/core';
import type { Attachment, AttachmentPage } from '../../providers/records/attachment';
import { DialogProvider } from '../../providers/dialog-provider';
import { API, Data, EamServer, MOBILE, Written } from '../../providers/server/eam-server';

/** Their files are kept by another resource, whose names come without the extension. */
const REGISTERS: readonly (AttachmentPage | undefined)[] = ['asset', 'sp'];

/** Names files on the server anew, and deletes them. Several changes may be under way. */
@Injectable({ providedIn: 'root' })
export class AttachmentEdits {
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);

  async renameAtt(attachment: Attachment, page?: AttachmentPage): Promise<void> {
    const answer = await this.dialogCtrl.stdPrompt('ATTACHMENT', 'FILENAME', 'OK', 'CANCEL');
    const value = answer && answer.inputted_text.trim();
    if (!value) return;
    const isRegister = REGISTERS.includes(page);
    await this.attempt(async () => {
      await this.server.patch(pathOf(attachment, page), isRegister ? { attachment_basename: value } : { value });
      attachment.name = isRegister ? `${value}.${attachment.ext}` : value;
      void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
    });
  }

  /** Takes the file out of its record's list, too. */
  async deleteAtt(attachment: Attachment, attachments: Attachment[], page?: AttachmentPage): Promise<void> {
    const isSure = () => this.dialogCtrl.stdConfirm('CONFIRM', 'ARE_YOU_SURE', 'OK', 'CANCEL');
    if (REGISTERS.includes(page) && !(await isSure())) return;
    await this.attempt(async () => {
      const { data } = await this.server.delete<Data<Written>>(pathOf(attachment, page));
      const at = attachments.findIndex(({ id }) => id === attachment.id);
      if (Number(data.rowCount) !== 0 && at >= 0) attachments.splice(at, 1);
    });
  }

  private async attempt(change: () => Promise<void>): Promise<void> {
    await change().catch((failure: unknown) => this.dialogCtrl.handle_error(failure));
  }
}

function pathOf({ id }: Attachment, page?: AttachmentPage): string {
  return `${REGISTERS.includes(page) ? MOBILE : API}/files/attachments/${id}`;
}
