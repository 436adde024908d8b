import type { Person } from '../plant/people';
import { countPermits } from '../permits/routes';
import type { World } from '../plant/world';
import { countOrders } from '../work-orders/selection';

/** The counters on the home tiles. */
export const indicators = (world: World, user: Person): Record<string, number> => ({
  ...countOrders(world, user),
  nb_mr: 0,
  mr_created: 0,
  mr_valid: 0,
  nb_wp_valid: countPermits(world, user),
});
