import { Injectable } from '@angular/core';

export interface Position {
  latitude: number;
  longitude: number;
}

/** The device's place. */
@Injectable({ providedIn: 'root' })
export class GeoLocation {
  /** One position of high accuracy, up to a minute old; fails when none comes within 10 s. */
  async current(): Promise<Position> {
    const { Geolocation } = await import('@capacitor/geolocation');
    const options = { enableHighAccuracy: true, maximumAge: 60_000, timeout: 10_000 };
    const { coords } = await Geolocation.getCurrentPosition(options);
    return { latitude: coords.latitude, longitude: coords.longitude };
  }
}
