import { ApplicationRef, createComponent, inject, Injectable } from '@angular/core';
import { standIn } from '../stand-in';

/** Reads a QR code or a barcode with the device's camera. */
@Injectable({ providedIn: 'root' })
export class BarcodeCamera {
  private readonly app = inject(ApplicationRef);

  /** Covers the screen by the camera's picture until a code is seen; null when the user leaves without one. */
  async read(prompt: string): Promise<string | null> {
    if (standIn.scanner) return standIn.scanner(prompt);
    const { CameraView } = await import('./camera-view.component');
    const view = createComponent(CameraView, { environmentInjector: this.app.injector });
    this.app.attachView(view.hostView);
    document.body.append(view.location.nativeElement as Element);
    view.changeDetectorRef.detectChanges();
    try {
      return await view.instance.read(prompt);
    } finally {
      view.destroy();
    }
  }
}
