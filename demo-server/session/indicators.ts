import type { Person } from '../plant/people';
import { countPermits } from '../permits/routes';
import type { World } from '../plant/world';
import { countRequests } from '../requests/data';
import { countOrders } from '../work-orders/selection';

/** The counters on the home tiles. */
export const indicators = (world: World, user: Person): Record<string, number> => ({
  ...countOrders(world, user),
  ...countRequests(world, user),
  nb_wp_valid: countPermits(world, user),
});
