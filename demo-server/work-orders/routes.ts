import type { Area } from '../areas';
import { execution } from './execution';
import { lists } from './lists';
import { tasks } from './tasks';

export const workOrderArea: Area = (api, server) => {
  for (const part of [lists, execution, tasks]) part(api, server);
};
