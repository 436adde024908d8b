import { ApplicationRef, inject, Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { overScreen } from '../over-screen';
import { standIn } from '../stand-in';
import { chooseFile } from './choose-file';
import { fitPicture } from './fit-picture';

export interface PictureOptions {
  /** 1 takes a picture with the camera; 0 and 2 pick one from the device's pictures. */
  source: number;
  /** In percent. */
  quality: number;
  /** The longer side, in pixels, that the picture is scaled down to. */
  size: number;
}

export interface VideoOptions {
  seconds: number;
  /** Small enough for a bad network, or as good as the camera makes it. */
  compressed: boolean;
}

/** Pictures and videos, from the system's own screens or from a view of ours. Undefined: the user backed out. */
@Injectable({ providedIn: 'root' })
export class Camera {
  private readonly app = inject(ApplicationRef);

  async takePicture(options: PictureOptions): Promise<Blob | undefined> {
    const { source, size, quality } = options;
    if (standIn.picture) return standIn.picture(source);
    // Android may end the app behind its camera app, and the picture would be lost.
    const isOwnView = source === 1 && Capacitor.getPlatform() !== 'ios';
    if (Capacitor.isNativePlatform() && !isOwnView) return nativePicture(options);
    const picture = isOwnView
      ? await this.look({ video: { facingMode: 'environment', width: size } })
      : await chooseFile('image/*');
    return picture && fitPicture(picture, size, quality);
  }

  takeVideo({ seconds, compressed }: VideoOptions): Promise<Blob | undefined> {
    const size = compressed ? { width: 640, height: 480 } : { width: 1920, height: 1080 };
    return this.look({ audio: true, video: { facingMode: 'environment', ...size } }, { seconds, compressed });
  }

  /** Shows what the camera sees. A computer without one offers its files instead. */
  private async look(wanted: MediaStreamConstraints, video?: VideoOptions): Promise<Blob | undefined> {
    let stream: MediaStream;
    try {
      stream = await navigator.mediaDevices.getUserMedia(wanted);
    } catch (error) {
      if (error instanceof DOMException && error.name === 'NotAllowedError') throw new Error('CAMERA_UNAVAILABLE');
      return chooseFile(video ? 'video/*' : 'image/*');
    }
    const { Viewfinder } = await import('./viewfinder');
    return overScreen(this.app, Viewfinder, (view) => view.open(stream, video));
  }
}

async function nativePicture({ source, quality, size }: PictureOptions): Promise<Blob | undefined> {
  const { Camera: Plugin, CameraResultType, CameraSource } = await import('@capacitor/camera');
  try {
    const { webPath } = await Plugin.getPhoto({
      source: source === 1 ? CameraSource.Camera : CameraSource.Photos,
      resultType: CameraResultType.Uri,
      quality,
      width: size,
      height: size,
      correctOrientation: true,
      saveToGallery: false,
    });
    return await (await fetch(webPath!)).blob();
  } catch (error) {
    const message = error instanceof Error ? error.message : '';
    if (/cancel/i.test(message)) return undefined;
    if (!/denied|permission/i.test(message)) throw error;
    throw new Error(source === 1 ? 'CAMERA_UNAVAILABLE' : 'PERMISSION_MISSING');
  }
}
