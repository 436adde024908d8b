import { inject, Injectable, NgZone } from '@angular/core';
import { Capacitor } from '@capacitor/core';

/** Where the upper edge of the screen points to. */
@Injectable({ providedIn: 'root' })
export class Compass {
  private readonly zone = inject(NgZone);

  /** Tells each new heading, in degrees from north clockwise, until the returned function is called. */
  watch(onHeading: (degrees: number) => void): () => void {
    const listener = (device: number) =>
      this.zone.run(() => onHeading((device + (screen.orientation?.angle ?? 0) + 360) % 360));
    if (!Capacitor.isNativePlatform()) return watchBrowser(listener);
    const started = watchPhone(listener);
    return () => void started.then((stop) => stop()).catch(() => undefined);
  }
}

async function watchPhone(listener: (degrees: number) => void): Promise<() => Promise<void>> {
  const { CapgoCompass } = await import('@capgo/capacitor-compass');
  const { remove } = await CapgoCompass.addListener('headingChange', ({ value }) => listener(value));
  await CapgoCompass.startListening();
  return async () => {
    await remove();
    await CapgoCompass.stopListening();
  };
}

function watchBrowser(listener: (degrees: number) => void): () => void {
  const turned = ({ alpha }: DeviceOrientationEvent) => alpha !== null && listener(-alpha);
  addEventListener('deviceorientationabsolute', turned);
  return () => removeEventListener('deviceorientationabsolute', turned);
}
