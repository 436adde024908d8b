import { Component, ElementRef, inject, input } from '@angular/core';
import { Action } from '../../providers/action';
import { AttachmentProvider } from '../../providers/records/attachment-provider';
import { RunningSaves } from '../../providers/running-saves';
import { SCREEN_PARTS } from '../screen-parts';

/** Takes a new picture of a stored record, and shows what the server has made of it. */
@Component({
  selector: 'picture-upload',
  imports: [SCREEN_PARTS],
  template: `
    <ion-button expand="block" fill="outline" [disabled]="taking.busy" (click)="takePicture()">
      <ion-icon slot="start" name="camera" aria-hidden="true" />
      {{ label() | translate }}
    </ion-button>
    @if (base64_pic) {
      <p>{{ 'NEW_THUMBNAIL' | translate }}</p>
      <img class="thumbnail" alt="" [src]="base64_pic" />
    }
    @if (base64_bn) {
      <p>{{ 'NEW_BANNER' | translate }}</p>
      <img class="banner" alt="" [src]="base64_bn" />
    }
  `,
  styles: `
    :host {
      display: block;
      max-width: 720px;
      margin: var(--gap) auto;
      padding-inline: var(--gap);
    }

    p {
      margin: 16px 4px 8px;
      color: var(--ion-color-medium);
    }

    img {
      display: block;
      border-radius: var(--radius);
    }

    .thumbnail {
      max-width: 120px;
    }

    .banner {
      width: 100%;
      aspect-ratio: 1.618;
      object-fit: cover;
    }
  `,
})
export class PictureUpload {
  private readonly attCtrl = inject(AttachmentProvider);
  private readonly saves = inject(RunningSaves);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly label = input.required<string>();
  /** The record's picture resource. */
  readonly path = input.required<string>();
  /** The record's id under its own name, as the server wants it beside the file. */
  readonly key = input.required<Record<string, number | string>>();

  /** The server has the new picture, also when the screen is closed by then. */
  readonly uploaded = input<() => void>();

  protected readonly taking = new Action();
  base64_pic = '';
  base64_bn = '';

  async takePicture(): Promise<void> {
    const key = this.key();
    const [[member, id]] = Object.entries(key);
    const upload = () =>
      this.saves.run(`${member.replace('_id', '')} ${id}`, this.attCtrl.uploadRecordPicture(this.path(), key));
    const pictures = await this.taking.run(upload);
    if (!pictures) return;
    this.uploaded()?.();
    this.base64_pic = pictures.base64_pic;
    this.base64_bn = pictures.base64_bn;
    setTimeout(() => void this.host.closest('ion-content')?.scrollToBottom(300), 100);
  }
}
