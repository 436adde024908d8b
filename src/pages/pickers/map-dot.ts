/** A point for the map, as the server stores it. */
export interface MapDot {
  latitude: number | string | null;
  longitude: number | string | null;
  altitude?: number | string | null;
  title: string;
  /** The place of a reported failure, or an asset. */
  type: 'request' | 'asset';
}
