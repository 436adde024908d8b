import { inject, Injectable } from '@angular/core';
import type { Attachment, AttachmentPage } from '../../providers/records/attachment';
import { DialogProvider } from '../../providers/dialog-provider';
import { API, Data, EamServer, MOBILE, Written } from '../../providers/server/eam-server';
import { refusedWith } from '../../providers/server/request-failure';
import type { LoadedRecord } from '../load-state/loaded-record';

/** Their files are kept by another resource, whose names come without the extension. */
const REGISTERS: readonly (AttachmentPage | undefined)[] = ['asset', 'sp'];

/** A stored record with files: its kind and id, and the record as its screen has read it. */
export interface FilesOf {
  page: AttachmentPage;
  id: number | string;
  record: LoadedRecord<{ attachments?: Attachment[] }>;
}

/** Names files on the server anew, and deletes them. Several changes may be under way. */
@Injectable({ providedIn: 'root' })
export class AttachmentEdits {
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);

  async rename(file: Attachment, { page, record }: FilesOf): Promise<void> {
    const isRenamed = await record.change({
      ask: () => this.askName(),
      send: (name) => this.sendName(file, name, page),
      about: ({ attachments }) => attachments?.find(({ id }) => id === file.id),
    });
    if (isRenamed) void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
  }

  async delete(file: Attachment, { page, record }: FilesOf): Promise<void> {
    await record.change({
      ask: async () =>
        !REGISTERS.includes(page) || this.dialogCtrl.stdConfirm('CONFIRM', 'ARE_YOU_SURE', 'OK', 'CANCEL'),
      send: () => this.server.delete(pathOf(file, page)),
      about: ({ attachments }) => attachments?.find(({ id }) => id === file.id),
      deletes: true,
    });
  }

  /** For a work order, whose screen keeps its own list. */
  async renameAtt(file: Attachment): Promise<void> {
    const name = await this.askName();
    if (!name) return;
    await this.attempt(async () => {
      await this.sendName(file, name);
      file.name = name;
      void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
    });
  }

  /** Takes the file out of the work order's list, too. */
  async deleteAtt(file: Attachment, attachments: Attachment[]): Promise<void> {
    await this.attempt(async () => {
      const reply = await this.server.delete<Data<Written>>(pathOf(file)).catch((failure: unknown) => {
        // An earlier deletion had no answer.
        if (!refusedWith(failure, 404)) throw failure;
      });
      const at = attachments.findIndex(({ id }) => id === file.id);
      if (Number(reply?.data.rowCount) !== 0 && at >= 0) attachments.splice(at, 1);
    });
  }

  private async askName(): Promise<string | false> {
    const answer = await this.dialogCtrl.stdPrompt('ATTACHMENT', 'FILENAME', 'OK', 'CANCEL');
    return answer && answer.inputted_text.trim();
  }

  private sendName(file: Attachment, value: string, page?: AttachmentPage): Promise<unknown> {
    return this.server.patch(pathOf(file, page), REGISTERS.includes(page) ? { attachment_basename: value } : { value });
  }

  private async attempt(change: () => Promise<void>): Promise<void> {
    await change().catch((failure: unknown) => this.dialogCtrl.handle_error(failure));
  }
}

function pathOf({ id }: Attachment, page?: AttachmentPage): string {
  return `${REGISTERS.includes(page) ? MOBILE : API}/files/attachments/${id}`;
}
