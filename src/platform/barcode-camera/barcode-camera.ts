import { ApplicationRef, inject, Injectable } from '@angular/core';
import { overScreen } from '../over-screen';
import { standIn } from '../stand-in';

/** Reads a QR code or a barcode with the device's camera. */
@Injectable({ providedIn: 'root' })
export class BarcodeCamera {
  private readonly app = inject(ApplicationRef);

  /** Covers the screen by the camera's picture until a code is seen; null when the user leaves without one. */
  async read(prompt: string): Promise<string | null> {
    if (standIn.scanner) return standIn.scanner(prompt);
    const { CameraView } = await import('./camera-view');
    return overScreen(this.app, CameraView, (view) => view.read(prompt));
  }
}
