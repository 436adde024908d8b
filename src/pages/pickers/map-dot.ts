/** A point for the map, as the server stores it. */
export interface MapDot {
  latitude: number | string | null;
  longitude: number | string | null;
  altitude?: number | string | null;
  title: string;
  /** The place of a reported failure, or an asset. */
  type: 'request' | 'asset';
}

/** Where a request was made and where its asset stands, as the server sends them with both kinds of record. */
export type Places = Record<
  `${'mr' | 'asset'}_${'latitude' | 'longitude' | 'altitude'}`,
  number | string | null | undefined
> & { asset_code: string; asset_name: string };

/** The known points of a record, that of the request first; zeros are none. */
export function mapDots(places: Places, request: string): MapDot[] {
  const dots: MapDot[] = (['request', 'asset'] as const).map((type) => {
    const owner = type === 'request' ? 'mr' : 'asset';
    return {
      latitude: places[`${owner}_latitude`] ?? null,
      longitude: places[`${owner}_longitude`] ?? null,
      altitude: places[`${owner}_altitude`],
      title: type === 'request' ? request : `${places.asset_code} ${places.asset_name}`,
      type,
    };
  });
  return dots.filter(({ latitude, longitude }) => Number(latitude) !== 0 || Number(longitude) !== 0);
}
