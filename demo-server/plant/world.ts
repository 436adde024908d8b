import dayjs from 'dayjs';
import type { PushEvent } from '../core/api';
import { createAssets } from './assets';
import { createLocations } from './locations';
import { createParameters } from './parameters';
import { createPeople } from './people';
import { createSpareParts } from './spare-parts';

export const NO_TIME = '0000-00-00 00:00:00';

/** What all areas share. An area keeps its own records in samples. */
export function createWorld() {
  const locations = createLocations();
  const assets = createAssets(locations);
  let lastId = 10000;
  return {
    /** The server's text of the time that lies so many hours from now. */
    time: (hours = 0) => dayjs().add(hours, 'hour').format('YYYY-MM-DD HH:mm:ss'),
    /** The day that lies so many days from today; a day isn't always 24 hours long. */
    day: (days = 0) => dayjs().add(days, 'day').format('YYYY-MM-DD'),
    newId: () => ++lastId,
    people: createPeople(),
    locations,
    assets,
    parameters: createParameters(assets),
    spareParts: createSpareParts(),
    specialities: [
      { id: 1, code: 'MEC', name: 'Mechanics' },
      { id: 2, code: 'ELE', name: 'Electrics' },
      { id: 3, code: 'HYD', name: 'Hydraulics and pneumatics' },
      { id: 4, code: 'AUT', name: 'Automation' },
      { id: 5, code: 'UTI', name: 'Utilities' },
    ],
    suppliers: [
      'Hydraulik Brandt GmbH',
      'Roulements du Rhin SARL',
      'Osaka Seiki K.K.',
      'Nordlicht Elektrotechnik',
      'Pumpen Albers KG',
      'Shenzhen Haoran Sensors',
      'Filtration Mercier',
      'Kranservice Lindemann',
      'Gießereibedarf Thoma',
      'Outillage Delacroix',
      'Messtechnik Ostertag',
      'Bangkok Precision Tools',
      'Schmierstoffe Petersen',
      'Ateliers Vasseur',
      'Industriebedarf Kröger',
      'Tanaka Robotics',
      'Dichtungstechnik Möller',
    ].map((name, at) => ({ id: at + 1, code: `S${String(at + 1).padStart(3, '0')}`, name })),
    stocks: [
      { id: 1, code: 'MAIN', name: 'Main store' },
      { id: 2, code: 'CAST', name: 'Casting hall cage' },
      { id: 3, code: 'TOOL', name: 'Tool room' },
    ],
    /** Notifications for people without a connected device; their next poll fetches them. */
    waiting: [] as { to: string; event: PushEvent }[],
  };
}

export type World = ReturnType<typeof createWorld>;

/** Records that are made when a world is first asked for them, and are its own. */
export function sample<T>(make: (world: World) => T): (world: World) => T {
  const made = new WeakMap<World, { records: T }>();
  return (world) => {
    const known = made.get(world) ?? { records: make(world) };
    made.set(world, known);
    return known.records;
  };
}
