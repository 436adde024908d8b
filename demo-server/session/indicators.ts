import type { Person } from '../plant/people';
import type { World } from '../plant/world';

/** The counters on the home tiles. */
export const indicators: (world: World, user: Person) => Record<string, number> = () => ({
  nb_wo: 0,
  nb_created: 0,
  nb_resp: 0,
  nb_execute: 0,
  nb_execute_total: 0,
  nb_mr: 0,
  mr_created: 0,
  mr_valid: 0,
  nb_wp_valid: 0,
});
