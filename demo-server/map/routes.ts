import { Bytes, refuse, type Area } from '../core/api';

/** How far the map service's coordinates lie beside those of GPS, in degrees. */
const SHIFT = { x: 0.0065, y: 0.006 };

/** The map service's conversion of GPS points, which answers by a script. */
export const map: Area = (api) => {
  api.get('/geoconv/v1', ({ query }) => {
    const { callback = '', coords = '' } = query;
    if (!/^\w+$/.test(callback)) throw refuse(400, 'The callback has no name.');
    const result = coords.split(';').map((point) => {
      const [lng, lat] = point.split(',').map(Number);
      return { x: lng! + SHIFT.x, y: lat! + SHIFT.y };
    });
    return new Bytes(Buffer.from(`${callback}(${JSON.stringify({ status: 0, result })})`), 'text/javascript');
  });
};
