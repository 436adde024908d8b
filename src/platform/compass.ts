import { inject, Injectable, NgZone } from '@angular/core';

/** An iPhone tells the heading in a field of its own, once the user has touched the screen and allowed it. */
type Turned = DeviceOrientationEvent & { webkitCompassHeading?: number };
type TurnedClass = typeof DeviceOrientationEvent & { requestPermission?: () => Promise<string> };

/** Where the upper edge of the screen points to. */
@Injectable({ providedIn: 'root' })
export class Compass {
  private readonly zone = inject(NgZone);

  /** Tells each new heading, in degrees from north clockwise, until the returned function is called. */
  watch(onHeading: (degrees: number) => void): () => void {
    const stopped = new AbortController();
    const { signal } = stopped;
    const turned = ({ absolute, alpha, webkitCompassHeading }: Turned) => {
      const device = webkitCompassHeading ?? (absolute && alpha !== null ? -alpha : undefined);
      if (device === undefined) return;
      this.zone.run(() => onHeading((device + (screen.orientation?.angle ?? 0) + 360) % 360));
    };
    addEventListener('deviceorientationabsolute', turned, { signal });
    addEventListener('deviceorientation', turned, { signal });
    const ask = () => (DeviceOrientationEvent as TurnedClass).requestPermission?.().catch(console.debug);
    addEventListener('click', ask, { signal, once: true });
    return () => stopped.abort();
  }
}
