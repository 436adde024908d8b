import { Component, inject } from '@angular/core';
import { AttachmentEdits } from '../../../components/attachments/attachment-edits';
import { iconAttachment } from '../../../components/attachments/attachment-icon';
import { AttachmentList } from '../../../components/attachments/attachment-list';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import type { Attachment } from '../../../providers/records/attachment';
import { AttachmentProvider } from '../../../providers/records/attachment-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { TaskProvider } from '../../../providers/offline/task-provider';
import type { DocumentLine } from '../work-order';
import { WorkOrderExecution } from './execution';
import { RecordSection } from '../../../components/record-section/record-section';

/** Documents to consult, and the files attached to the work order. */
@Component({
  selector: 'wo-files',
  imports: [SCREEN_PARTS, AttachmentList, RecordSection],
  templateUrl: './wo-files.html',
})
export class WorkOrderFiles {
  protected readonly execution = inject(WorkOrderExecution);
  protected readonly edits = inject(AttachmentEdits);
  private readonly attCtrl = inject(AttachmentProvider);
  private readonly taskCtrl = inject(TaskProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  protected readonly iconAttachment = iconAttachment;
  /** Outlives the moment of a sync in which the only file is neither here nor there. */
  protected isOpen = false;

  /**
   * All files that the server doesn't have, also those of other work orders: here is where they can be dropped. One
   * whose answer was lost is there already.
   */
  get waiting(): Attachment[] {
    const isHere = (name: string) => this.execution.attachments.some((file) => file.name === name);
    return this.taskCtrl.sync_attachment.entries.filter(({ name, queued }) => queued.refusal || !isHere(name));
  }

  protected get summary(): string {
    const { length } = this.execution.attachments;
    const unsent = this.waiting.length && `${this.waiting.length} ${this.dialogCtrl.text('NOT_SYNCED')}`;
    return [length, unsent].filter(Boolean).join(' · ');
  }

  async deleteAtt(file: Attachment): Promise<void> {
    await this.edits.deleteAtt(file, this.execution.attachments);
    this.execution.outdate();
  }

  async deleteAttNotSync(file: Attachment): Promise<void> {
    await this.taskCtrl.sync_attachment.remove((entry) => entry === file);
  }

  openDocument(document: DocumentLine): void {
    void this.attCtrl.downloadDocument(document);
  }
}
