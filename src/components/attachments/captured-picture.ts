import { Directive, effect, ElementRef, inject, input } from '@angular/core';
import { AttachmentProvider } from '../../providers/records/attachment-provider';

/** Shows a captured picture that is still on the device. */
@Directive({ selector: 'img[captured]' })
export class CapturedPicture {
  private readonly attCtrl = inject(AttachmentProvider);
  private readonly image = inject<ElementRef<HTMLImageElement>>(ElementRef).nativeElement;

  readonly captured = input.required<string>();

  constructor() {
    effect((onCleanup) => {
      const address = this.attCtrl.pathForImage(this.captured()).catch(() => '');
      void address.then((url) => (this.image.src = url));
      onCleanup(() => void address.then((url) => URL.revokeObjectURL(url)));
    });
  }
}
