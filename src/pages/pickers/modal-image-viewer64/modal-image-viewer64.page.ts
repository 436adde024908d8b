/*
 * Shows a picture given as a data address at once, or else reads a downloaded file and shows it
 * through an object URL. The data address wins when both are given. Until a file is read, or if
 * reading fails, picture is empty and the template draws the header alone.
 */
import { Component, inject, OnDestroy } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { DeviceFiles } from '../../../platform/device-files';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import { ZoomPicture } from '../zoom-picture';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalImageViewer64Page: Opening<Partial<Params>>;
  }
}

interface Params {
  /** A picture as a data address. */
  base64: string;
  /** Or the name of a downloaded one. */
  file: string;
}

/** Shows one picture that the device already has. */
@Component({
  selector: 'page-modal-image-viewer64',
  imports: [SCREEN_PARTS, ZoomPicture],
  template: `
    <header>
      <ion-button color="light" [attr.aria-label]="'BACK' | translate" (click)="dismiss()">
        <ion-icon slot="icon-only" name="arrow-back" />
      </ion-button>
    </header>
    @if (picture) {
      <zoom-picture [src]="picture" />
    }
  `,
  styleUrl: '../picture-screen.css',
})
export class ModalImageViewer64Page implements OnDestroy {
  private readonly files = inject(DeviceFiles);
  private readonly navigation = inject(Navigation);
  private readonly params = pageParams<'ModalImageViewer64Page'>();

  picture = this.params.base64 ?? '';
  private isClosed = false;

  constructor() {
    if (!this.picture && this.params.file) void this.showFile(this.params.file);
  }

  dismiss(): void {
    void this.navigation.closePage(this);
  }

  ngOnDestroy(): void {
    this.isClosed = true;
    // An address made by showFile starts with blob: and has to be released here; a data address
    // needs no release.
    if (this.picture.startsWith('blob:')) URL.revokeObjectURL(this.picture);
  }

  private async showFile(name: string): Promise<void> {
    // A failed read becomes undefined and ends without a message.
    const file = await this.files.read(`downloads/${name}`).catch(() => undefined);
    // After ngOnDestroy no one would release a new address, so none is made.
    if (file && !this.isClosed) this.picture = URL.createObjectURL(file);
  }
}
