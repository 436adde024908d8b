import { inject, Injectable } from '@angular/core';
import { DeviceInfo } from '../../platform/device-info';
import { Attachment, isPicture } from '../../providers/records/attachment';
import { AttachmentProvider } from '../../providers/records/attachment-provider';
import { Navigation } from '../../providers/navigation/navigation';

/** Opens an entry of an attachment list by its kind. */
@Injectable({ providedIn: 'root' })
export class AttachmentOpener {
  private readonly attCtrl = inject(AttachmentProvider);
  private readonly navigation = inject(Navigation);
  private readonly isAndroid = inject(DeviceInfo).isAndroid;

  /** `hasPlayer`: the screen plays sound itself where the phone has no good player for it. */
  async openAttachment(attachments: Attachment[], entry: Attachment, hasPlayer = false): Promise<void> {
    if (isPicture(entry)) {
      await this.navigation.openModal('ModalImageViewerPage', { attachments, id: entry.id, name: entry.name });
    } else if (entry.id === undefined) {
      await this.attCtrl.openAttachement(entry);
    } else if (hasPlayer && this.isAndroid && entry.ext === 'mp3') {
      await this.navigation.openModal('ModalAudioPlayPage', entry);
    } else {
      await this.attCtrl.downloadAttachment(entry);
    }
  }
}
