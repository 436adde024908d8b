/*
 * Shows a live camera stream in a modal dialog and hands back one picture or one video as a file.
 * `open` has to come first: it sets the stream that the other methods work on, and its promise
 * settles only with the dialog's close event. A press leads to `taken`, which the user then either
 * drops for another try or accepts. Destroying the view ends the timer, the recording and the
 * stream.
 */
import { Component, ElementRef, OnDestroy, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { Recording, release } from '../recording';
import { TorchButton } from '../torch-button';
import type { VideoOptions } from './camera';

/** What the camera sees, one big button to take it, and a look at the result before it is used. */
@Component({
  selector: 'camera-viewfinder',
  imports: [IonButton, IonIcon, TorchButton, TranslatePipe],
  templateUrl: './viewfinder.html',
  styleUrl: './viewfinder.css',
})
export class Viewfinder implements OnDestroy {
  private readonly dialog = viewChild.required<ElementRef<HTMLDialogElement>>('dialog');
  private readonly live = viewChild<ElementRef<HTMLVideoElement>>('live');

  stream?: MediaStream;
  video?: VideoOptions;

  recording?: Recording;
  secondsLeft = 0;
  taken?: { file: Blob; url: string };
  /**
   * Set by `use` alone, so a dialog that closes in any other way resolves to undefined.
   */
  private used?: Blob;
  private clock?: ReturnType<typeof setInterval>;

  get camera(): MediaStreamTrack | undefined {
    return this.stream?.getVideoTracks()[0];
  }

  /** Gives what the user took; undefined when they closed the view without it. */
  open(stream: MediaStream, video?: VideoOptions): Promise<Blob | undefined> {
    this.stream = stream;
    this.video = video;
    const dialog = this.dialog().nativeElement;
    dialog.showModal();
    // A phone call or the lock screen takes the camera away; what was taken stays.
    this.camera?.addEventListener('ended', () => {
      if (this.recording) void this.stopVideo();
      else if (!this.taken) this.close();
    });
    return new Promise((resolve) => dialog.addEventListener('close', () => resolve(this.used)));
  }

  async press(): Promise<void> {
    if (this.recording) await this.stopVideo();
    else if (this.video) this.startVideo(this.video);
    else await this.takePicture();
  }

  again(): void {
    this.drop();
    // An ended track never starts again, so there is no live picture to go back to.
    if (this.camera?.readyState === 'ended') this.close();
  }

  use(): void {
    // Has to be set before closing, because the close listener reads it.
    this.used = this.taken?.file;
    this.close();
  }

  close(): void {
    this.dialog().nativeElement.close();
  }

  ngOnDestroy(): void {
    clearInterval(this.clock);
    void this.recording?.stop();
    if (this.stream) release(this.stream);
    this.drop();
  }

  private async takePicture(): Promise<void> {
    const view = this.live()!.nativeElement;
    const canvas = document.createElement('canvas');
    // The camera's own pixels count here, not the size at which the page shows them.
    canvas.width = view.videoWidth;
    canvas.height = view.videoHeight;
    canvas.getContext('2d')!.drawImage(view, 0, 0);
    const file = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/jpeg', 0.95));
    // The browser gives null when it can't encode the picture; the live view then simply stays.
    if (file) this.show(file);
  }

  private startVideo({ seconds, compressed }: VideoOptions): void {
    // The recording ends its stream; the camera stays on for another try.
    const options = compressed ? { videoBitsPerSecond: 1_000_000 } : {};
    this.recording = new Recording(this.stream!.clone(), ['video/mp4', 'video/webm'], options);
    this.secondsLeft = seconds;
    // Measured against the time of day, since interval ticks may come late. With 9.2 seconds to go
    // it shows 10, and 0 only once the end is reached.
    const end = Date.now() + seconds * 1000;
    this.clock = setInterval(() => {
      this.secondsLeft = Math.max(0, Math.ceil((end - Date.now()) / 1000));
      if (!this.secondsLeft) void this.stopVideo();
    }, 250);
  }

  private async stopVideo(): Promise<void> {
    clearInterval(this.clock);
    const file = await this.recording?.stop();
    this.recording = undefined;
    if (file) this.show(file);
  }

  private show(file: Blob): void {
    // The URL keeps the file in memory until `drop` revokes it.
    this.taken = { file, url: URL.createObjectURL(file) };
  }

  private drop(): void {
    if (this.taken) URL.revokeObjectURL(this.taken.url);
    this.taken = undefined;
  }
}
