import { Component, ElementRef, inject, input } from '@angular/core';
import { AttachmentList } from '../../../components/attachments/attachment-list';
import { CaptureBar } from '../../../components/attachments/capture-bar';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { GeoLocation } from '../../../platform/geo-location';
import { Action } from '../../../providers/action';
import type { Attachment } from '../../../providers/attachment';
import { AttachmentProvider } from '../../../providers/attachment-provider';
import { DataServiceProvider } from '../../../providers/data-service-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Data, EamServer, MOBILE, Written } from '../../../providers/eam-server';
import { Asset, assetPath, clearAssetLists } from '../asset';

/** The asset's files, its picture and its position. Each is saved by itself. */
@Component({
  selector: 'asset-media',
  imports: [SCREEN_PARTS, AttachmentList, CaptureBar],
  templateUrl: './asset-media.html',
  styles: `
    img {
      display: block;
      width: 100%;
      aspect-ratio: 1.618;
      object-fit: cover;
    }

    .thumbnail {
      width: 80px;
      aspect-ratio: 1;
      margin: 8px 16px;
      border-radius: 8px;
    }
  `,
})
export class AssetMedia {
  private readonly server = inject(EamServer);
  private readonly attCtrl = inject(AttachmentProvider);
  private readonly dataService = inject(DataServiceProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly geolocation = inject(GeoLocation);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly asset = input.required<Asset>();
  readonly attachments = input.required<Attachment[]>();

  /** What the server has made of the new picture. */
  base64_bn = '';
  base64_pic = '';
  protected readonly kinds = ['camera', 'library', 'video'] as const;
  protected readonly changing = new Action();

  async renameAtt(attachment: Attachment): Promise<void> {
    const answer = await this.dialogCtrl.stdPrompt('ATTACHMENT', 'FILENAME', 'OK', 'CANCEL');
    const attachment_basename = answer && answer.inputted_text.trim();
    if (!attachment_basename) return;
    await this.changing.run(async () => {
      await this.server.patch(`${MOBILE}/files/attachments/${attachment.id}`, { attachment_basename });
      attachment.name = `${attachment_basename}.${attachment.ext}`;
      void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
    });
  }

  async deleteAtt(attachment: Attachment): Promise<void> {
    if (!(await this.dialogCtrl.stdConfirm('CONFIRM', 'ARE_YOU_SURE', 'OK', 'CANCEL'))) return;
    await this.changing.run(async () => {
      const { data } = await this.server.delete<Data<Written>>(`${MOBILE}/files/attachments/${attachment.id}`);
      const attachments = this.attachments();
      if (Number(data.rowCount) !== 0) attachments.splice(attachments.indexOf(attachment), 1);
    });
  }

  async takePicture(): Promise<void> {
    await this.changing.run(async () => {
      const { asset_code, asset_id } = this.asset();
      const key = { asset_id: asset_id ?? '' };
      const pictures = await this.attCtrl.uploadRecordPicture(`${assetPath(asset_code)}/picture`, key);
      if (!pictures) return;
      Object.assign(this, pictures);
      void clearAssetLists(this.dataService);
      setTimeout(() => this.element.scrollIntoView({ block: 'end', behavior: 'smooth' }), 100);
    });
  }

  async setAssetLocation(): Promise<void> {
    await this.changing.run(async () => {
      const position = await this.geolocation.current({ maximumAge: 3_000, timeout: 5_000 }).catch(() => undefined);
      if (!position) return void this.dialogCtrl.stdAlert('ALERT', 'POSITION_CANNOT_BE_FOUND', 'CLOSE');
      const { longitude, latitude, altitude = null } = position;
      const asset = this.asset();
      await this.server.put(`${assetPath(asset.asset_code)}/geolocation`, { longitude, latitude, altitude });
      // The whole record goes to the server when the form is saved: not with the old position.
      Object.assign(asset, {
        asset_longitude: String(longitude),
        asset_latitude: String(latitude),
        asset_altitude: String(altitude ?? 0),
      });
      void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
    }, 'LOADING');
  }
}
