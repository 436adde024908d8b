import type { Area } from '../core/api';
import { assetWork } from './asset-work';
import { execution } from './execution';
import { failureCodes } from './failure-codes';
import { lines } from './lines';
import { lists } from './lists';
import { tables } from './tables';
import { tasks } from './tasks';

export const workOrderArea: Area = (api, server) => {
  for (const part of [lists, execution, tasks, lines, tables, assetWork, failureCodes]) part(api, server);
};
