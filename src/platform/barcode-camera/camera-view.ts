import { Component, ElementRef, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { TorchButton } from '../torch-button';

/** Between two looks at the picture, in ms: quick enough for the hand, and the phone stays cool. */
const PAUSE = 80;

/** Side of the picture that is searched, at most: finer ones take longer and show no more of a label. */
const DETAIL = 800;

/** The camera's picture over the whole screen, with what to hold it on. */
@Component({
  selector: 'camera-view',
  imports: [IonButton, TorchButton, TranslatePipe],
  templateUrl: './camera-view.html',
  styleUrl: './camera-view.css',
})
export class CameraView {
  private readonly dialog = viewChild.required<ElementRef<HTMLDialogElement>>('dialog');
  private readonly video = viewChild.required<ElementRef<HTMLVideoElement>>('video');
  private readonly canvas = document.createElement('canvas');

  prompt = '';
  camera?: MediaStreamTrack;

  /** The code that the user holds the camera on; null when they close the view. */
  read(prompt: string): Promise<string | null> {
    this.prompt = prompt;
    const dialog = this.dialog().nativeElement;
    dialog.showModal();
    const closed = new Promise<null>((resolve) => dialog.addEventListener('close', () => resolve(null)));
    return Promise.race([closed, this.watch(dialog)]);
  }

  cancel(): void {
    this.dialog().nativeElement.close();
  }

  private async watch(dialog: HTMLDialogElement): Promise<string | null> {
    const stream = await openCamera();
    try {
      [this.camera] = stream.getVideoTracks();
      const video = this.video().nativeElement;
      video.srcObject = stream;
      const [{ codeReader }] = await Promise.all([import('./read-code'), video.play()]);
      const readCode = await codeReader();
      // A phone call or the lock screen may take the camera away.
      while (dialog.open && stream.active) {
        const code = await readCode(this.aim(video));
        if (code) return code;
        await new Promise((resolve) => setTimeout(resolve, PAUSE));
      }
      return null;
    } finally {
      for (const track of stream.getTracks()) track.stop();
    }
  }

  /** The square in the middle of the screen: a code beside it isn't the one that the user means. */
  private aim(video: HTMLVideoElement): ImageData {
    const { videoWidth, videoHeight, clientWidth, clientHeight } = video;
    const scale = Math.max(clientWidth / videoWidth, clientHeight / videoHeight);
    const side = Math.floor(Math.min(clientWidth, clientHeight) / scale);
    const size = Math.min(side, DETAIL);
    this.canvas.width = this.canvas.height = size;
    const context = this.canvas.getContext('2d', { willReadFrequently: true })!;
    context.drawImage(video, (videoWidth - side) / 2, (videoHeight - side) / 2, side, side, 0, 0, size, size);
    return context.getImageData(0, 0, size, size);
  }
}

async function openCamera(): Promise<MediaStream> {
  const video = { facingMode: 'environment', width: { ideal: 1920 }, height: { ideal: 1080 } };
  try {
    return await navigator.mediaDevices.getUserMedia({ video });
  } catch (error) {
    throw new Error('CAMERA_UNAVAILABLE', { cause: error });
  }
}
