import { booleanAttribute, Component, inject, input } from '@angular/core';
import type { Attachment, AttachmentPage } from '../../providers/records/attachment';
import { RunningSaves } from '../../providers/running-saves';
import { SCREEN_PARTS } from '../screen-parts';
import { AttachmentEdits } from './attachment-edits';
import { AttachmentList } from './attachment-list';
import { CaptureBar, CaptureKind } from './capture-bar';

/**
 * The files of a stored record, for an `ion-list` or a section: to open, to rename, to delete, to add. Each change is
 * on the server at once, and in the very list given.
 */
@Component({
  selector: 'record-files',
  imports: [SCREEN_PARTS, AttachmentList, CaptureBar],
  template: `
    <attachment-list
      hasPlayer
      [attachments]="attachments()"
      [canRename]="!locked()"
      [canDelete]="!locked()"
      (renameAtt)="track(edits.renameAtt($event, of().page))"
      (deleteAtt)="track(edits.deleteAtt($event, attachments(), of().page))"
    />
    @if (!locked()) {
      <ion-item lines="none">
        <capture-bar
          [named]="named()"
          [kinds]="kinds()"
          [quality]="quality()"
          [target]="of()"
          [attachments]="attachments()"
        />
      </ion-item>
    }
  `,
})
export class RecordFiles {
  protected readonly edits = inject(AttachmentEdits);
  private readonly saves = inject(RunningSaves);

  readonly of = input.required<{ page: AttachmentPage; id: number | string }>();
  readonly attachments = input.required<Attachment[]>();
  /** They are only there to read. */
  readonly locked = input(false, { transform: booleanAttribute });
  readonly kinds = input<readonly CaptureKind[]>(['camera', 'library']);
  /** Of pictures, in percent. */
  readonly quality = input(70);
  /** The user names each file. */
  readonly named = input(false, { transform: booleanAttribute });

  /** The record's own screen waits for it. */
  protected track(change: Promise<void>): void {
    const { page, id } = this.of();
    void this.saves.run(`${page} ${id}`, change);
  }
}
