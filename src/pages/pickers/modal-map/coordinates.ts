import { settings } from '../../../settings';
import { jsonp } from './jsonp';

/** Degrees. */
export interface Point {
  lat: number;
  lng: number;
}

const GPS = '1';
const MAP = '5';

/**
 * Turns GPS points into the map service's own coordinates, which lie up to a kilometre beside. The first answer
 * decides for all: when the service can't be reached, every point stays as it is, so that they still fit together.
 */
export class MapCoordinates {
  /** Whether the points are the map service's. */
  converted?: Promise<boolean>;

  async of(gps: Point[]): Promise<Point[]> {
    if (this.converted) return (await this.converted) ? convert(gps) : gps;
    const first = convert(gps);
    this.converted = first.then(
      () => true,
      () => false,
    );
    return first.catch(() => gps);
  }
}

async function convert(gps: Point[]): Promise<Point[]> {
  const { result } = await jsonp<{ result?: { x: number; y: number }[] }>(
    `${settings.map_conversion_url}/geoconv/v1/`,
    {
      coords: gps.map(({ lat, lng }) => `${lng},${lat}`).join(';'),
      from: GPS,
      to: MAP,
      ak: settings.map_conversion_key,
    },
  );
  if (result?.length !== gps.length) throw new Error('The points were not converted');
  return result.map(({ x, y }) => ({ lat: y, lng: x }));
}

const radians = (degrees: number): number => (degrees * Math.PI) / 180;

/** In metres. */
export function getDistance(from: Point, to: Point): number {
  const [φ1, λ1, φ2, λ2] = [from.lat, from.lng, to.lat, to.lng].map(radians);
  const cosine =
    Math.cos(φ1) * Math.cos(λ1) * Math.cos(φ2) * Math.cos(λ2) +
    Math.cos(φ1) * Math.sin(λ1) * Math.cos(φ2) * Math.sin(λ2) +
    Math.sin(φ1) * Math.sin(φ2);
  return 6_366_000 * Math.acos(Math.max(-1, Math.min(1, cosine)));
}

/** The direction in which the way begins, in degrees from north clockwise. */
export function bearing(from: Point, to: Point): number {
  const [φ1, λ1, φ2, λ2] = [from.lat, from.lng, to.lat, to.lng].map(radians);
  const θ = Math.atan2(
    Math.sin(λ2 - λ1) * Math.cos(φ2),
    Math.cos(φ1) * Math.sin(φ2) - Math.sin(φ1) * Math.cos(φ2) * Math.cos(λ2 - λ1),
  );
  return ((θ * 180) / Math.PI + 360) % 360;
}
