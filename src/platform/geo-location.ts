import { inject, Injectable, NgZone } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import type { GeolocationPlugin } from '@capacitor/geolocation';

export interface Position {
  latitude: number;
  longitude: number;
  /** In metres; null where the device can't tell. */
  altitude?: number | null;
}

/**
 * What the plugin says on devices without Google's services, as many handhelds are, and where the user has refused to
 * turn on what these want: they would ask again at each search.
 */
const NO_GOOGLE_SERVICES = ['OS-PLUG-GLOC-0009', 'OS-PLUG-GLOC-0014', 'OS-PLUG-GLOC-0015'];

const NOT_FOUND = 'OS-PLUG-GLOC-0002';

/** How long a search may go on after its time: the user may first have to answer the system's question. */
const GRACE = 10_000;

/** Before a watch that has failed begins again. */
const PAUSE = 5_000;

/** The device's place. */
@Injectable({ providedIn: 'root' })
export class GeoLocation {
  private readonly zone = inject(NgZone);
  private hasServices = true;

  /** False while the phone's location is off: a search would ask the user to turn it on. */
  async isOn(): Promise<boolean> {
    if (!Capacitor.isNativePlatform()) return true;
    const { Geolocation } = await import('@capacitor/geolocation');
    return Geolocation.checkPermissions().then(
      () => true,
      () => false,
    );
  }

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
        else if (codeOf(failure) === NOT_FOUND) started = started.then(startAgain);
      });
      return () => Geolocation.clearWatch({ id }).catch(() => undefined);
    };
    // An iPhone's watch tells nothing more after a failure.
    const startAgain = async (stop: () => Promise<void>) => {
      await stop();
      await new Promise((resolve) => setTimeout(resolve, PAUSE));
      return start();
    };
    let started = start();
    return () => void started.then((stop) => stop()).catch(() => undefined);
  }

  private async find(options: { enableHighAccuracy: boolean; maximumAge: number; timeout: number }): Promise<Position> {
    const { Geolocation } = await this.plugin();
    let timer: ReturnType<typeof setTimeout>;
    const end = new Promise<never>((_, reject) => {
      timer = setTimeout(() => reject(new Error('No position in time')), options.timeout + GRACE);
    });
    try {
      return (await Promise.race([Geolocation.getCurrentPosition(options), end])).coords;
    } catch (failure) {
      if (this.misses(failure)) return this.find(options);
      // After a failure an iPhone's plugin hears of no position until a watch is cleared, be it none.
      if (Capacitor.getPlatform() === 'ios') void Geolocation.clearWatch({ id: 'none' });
      throw failure;
    } finally {
      clearTimeout(timer!);
    }
  }

  /** Or its stand-in for browsers: a web view finds the place without those services, if more slowly. */
  private plugin(): Promise<{ Geolocation: GeolocationPlugin }> {
    return this.hasServices ? import('@capacitor/geolocation') : import('@capacitor/geolocation/dist/esm/web');
  }

  private misses(failure: unknown): boolean {
    const isMissed = NO_GOOGLE_SERVICES.includes(codeOf(failure));
    if (isMissed) this.hasServices = false;
    return isMissed;
  }
}

const codeOf = (failure: unknown): string => (failure as { code?: string } | undefined)?.code ?? '';
