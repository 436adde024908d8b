import { booleanAttribute, Component, inject, input } from '@angular/core';
import { SCREEN_PARTS } from '../screen-parts';
import { AttachmentEdits, FilesOf } from './attachment-edits';
import { AttachmentList } from './attachment-list';
import { CaptureBar, CaptureKind } from './capture-bar';

/**
 * The files of a stored record, for an `ion-list` or a section: to open, and what of the rest the user may. Each change
 * is on the server at once, and the record is read again: `of` holds the screen's `LoadedRecord`.
 */
@Component({
  selector: 'record-files',
  imports: [SCREEN_PARTS, AttachmentList, CaptureBar],
  template: `
    @if (of().record.value; as known) {
      <attachment-list
        hasPlayer
        [attachments]="known.attachments ?? []"
        [canRename]="canRename()"
        [canDelete]="canDelete()"
        (renameAtt)="edits.rename($event, of())"
        (deleteAtt)="edits.delete($event, of())"
      />
      @if (canAdd()) {
        <ion-item lines="none">
          <capture-bar [named]="named()" [kinds]="kinds()" [quality]="quality()" [target]="of()" />
        </ion-item>
      }
    } @else {
      <load-state [of]="of().record" />
    }
  `,
})
export class RecordFiles {
  protected readonly edits = inject(AttachmentEdits);

  readonly of = input.required<FilesOf>();
  readonly canAdd = input(false, { transform: booleanAttribute });
  readonly canRename = input(false, { transform: booleanAttribute });
  readonly canDelete = input(false, { transform: booleanAttribute });
  readonly kinds = input<readonly CaptureKind[]>(['camera', 'library']);
  /** Of pictures, in percent. */
  readonly quality = input(70);
  /** The user names each file. */
  readonly named = input(false, { transform: booleanAttribute });
}
