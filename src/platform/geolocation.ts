import { inject, Injectable, NgZone } from '@angular/core';

export interface Position {
  latitude: number;
  longitude: number;
  /** In metres, where the device knows it. */
  altitude?: number | null;
}

/** The device's place. */
@Injectable({ providedIn: 'root' })
export class GeoLocation {
  private readonly zone = inject(NgZone);

  /** One position of high accuracy, if not told otherwise up to a minute old; fails when none comes within 10 s. */
  async current({ maximumAge = 60_000, timeout = 10_000 } = {}): Promise<Position> {
    const { Geolocation } = await import('@capacitor/geolocation');
    const options = { enableHighAccuracy: true, maximumAge, timeout };
    const { coords } = await Geolocation.getCurrentPosition(options);
    return { latitude: coords.latitude, longitude: coords.longitude, altitude: coords.altitude };
  }

  /** Tells each new position until the returned function is called. Times without one pass in silence. */
  watch(onPosition: (position: Position) => void): () => void {
    const started = import('@capacitor/geolocation').then(async ({ Geolocation }) => {
      const options = { enableHighAccuracy: true, maximumAge: 3_000, timeout: 5_000 };
      const id = await Geolocation.watchPosition(options, (fix) => {
        if (fix) this.zone.run(() => onPosition(fix.coords));
      });
      return () => Geolocation.clearWatch({ id });
    });
    return () => void started.then((stop) => stop()).catch(() => undefined);
  }
}
