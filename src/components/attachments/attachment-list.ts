import { booleanAttribute, Component, inject, input, output } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonItemOption } from '@ionic/angular/ion-item-option';
import { IonThumbnail } from '@ionic/angular/ion-thumbnail';
import { Attachment, isPicture } from '../../providers/records/attachment';
import { SCREEN_PARTS } from '../screen-parts';
import { SwipeRow } from '../swipe-row/swipe-row';
import { iconAttachment } from './attachment-icon';
import { AttachmentOpener } from './attachment-opener';
import { CapturedPicture } from './captured-picture';

/** The rows of a record's files, for an `ion-list`: a tap opens one, a swipe offers what the screen allows. */
@Component({
  selector: 'attachment-list',
  imports: [SCREEN_PARTS, CapturedPicture, IonBadge, IonItemOption, IonThumbnail, SwipeRow],
  templateUrl: './attachment-list.html',
  styleUrl: './attachment-list.css',
})
export class AttachmentList {
  private readonly opener = inject(AttachmentOpener);

  readonly attachments = input.required<readonly Attachment[]>();
  /** They are queued for the server: each says so. */
  readonly waiting = input(false, { transform: booleanAttribute });
  /** Rows are headed "Attachment 1", "Attachment 2" … */
  readonly numbered = input(false, { transform: booleanAttribute });
  readonly hasPlayer = input(false, { transform: booleanAttribute });
  readonly canRename = input(false, { transform: booleanAttribute });
  readonly canDelete = input(false, { transform: booleanAttribute });

  readonly renameAtt = output<Attachment>();
  readonly deleteAtt = output<Attachment>();

  protected readonly icon = iconAttachment;
  protected readonly isPicture = isPicture;

  showAtt(entry: Attachment): void {
    void this.opener.openAttachment([...this.attachments()], entry, this.hasPlayer());
  }
}
