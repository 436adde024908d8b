import { inject, Injectable, NgZone } from '@angular/core';
import type { GeolocationPlugin, PositionOptions } from '@capacitor/geolocation';

export interface Position {
  latitude: number;
  longitude: number;
  /** In metres; null where the device can't tell. */
  altitude?: number | null;
}

/** What the plugin says on devices without Google's services, as many handhelds are. */
const NO_GOOGLE_SERVICES = ['OS-PLUG-GLOC-0014', 'OS-PLUG-GLOC-0015'];

/** The device's place. */
@Injectable({ providedIn: 'root' })
export class GeoLocation {
  private readonly zone = inject(NgZone);
  private hasServices = true;

  /** One position of high accuracy, up to a minute old; fails when none comes within 10 s, or as the caller says. */
  async current({ maximumAge = 60_000, timeout = 10_000 } = {}): Promise<Position> {
    const { latitude, longitude, altitude } = await this.find({ enableHighAccuracy: true, maximumAge, timeout });
    return { latitude, longitude, altitude };
  }

  /** Tells each new position until the returned function is called. Times without one pass in silence. */
  watch(onPosition: (position: Position) => void): () => void {
    const start = async () => {
      const { Geolocation } = await this.plugin();
      const options = { enableHighAccuracy: true, maximumAge: 3_000, timeout: 5_000 };
      const id = await Geolocation.watchPosition(options, (fix, failure) => {
        if (fix) this.zone.run(() => onPosition(fix.coords));
        else if (this.misses(failure)) started = start();
      });
      return () => Geolocation.clearWatch({ id });
    };
    let started = start();
    return () => void started.then((stop) => stop()).catch(() => undefined);
  }

  private async find(options: PositionOptions): Promise<Position> {
    try {
      const { Geolocation } = await this.plugin();
      return (await Geolocation.getCurrentPosition(options)).coords;
    } catch (failure) {
      if (this.misses(failure)) return this.find(options);
      throw failure;
    }
  }

  /** Or its stand-in for browsers: a web view finds the place without those services, if more slowly. */
  private plugin(): Promise<{ Geolocation: GeolocationPlugin }> {
    return this.hasServices ? import('@capacitor/geolocation') : import('@capacitor/geolocation/dist/esm/web');
  }

  private misses(failure: unknown): boolean {
    const isMissed = NO_GOOGLE_SERVICES.includes((failure as { code?: string } | undefined)?.code ?? '');
    if (isMissed) this.hasServices = false;
    return isMissed;
  }
}
