import type { Area } from '../areas';
import { M } from '../core/api';
import { lastUpdate } from '../session/data';
import { basicRecords } from './data';

export const basicData: Area = (api) => {
  api.get(`${M}/admin/basic_data`, ({ world, user }) => ({
    ...basicRecords,
    specialities: world.specialities,
    last_update: lastUpdate(world),
    user: { name: user.name },
  }));
};
