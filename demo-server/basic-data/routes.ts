import { A, M, page, type Area } from '../core/api';
import { lastUpdate } from '../session/data';
import { basicRecords, ROOMS } from './data';

export const basicData: Area = (api) => {
  api.get(`${M}/admin/basic_data`, ({ world, user }) => ({
    ...basicRecords,
    specialities: world.specialities,
    last_update: lastUpdate(world),
    user: { name: user.name },
  }));

  // 1 valid, 2 taken, 3 special characters, 4 too long.
  api.post<{ field: string; code: string }>(`${A}/admin/codes/`, ({ world, body }) => {
    const code = body.code.trim();
    const records = body.field === 'supplier_code' ? world.suppliers : world.spareParts;
    if (records.some((record) => record.code === code)) return { status: 2 };
    return { status: /[^\w.\-/# ]/.test(code) ? 3 : code.length > 30 ? 4 : 1 };
  });

  // The one cascade offers rooms; with a parent value those of that building.
  api.post<{ value_parent: string }>(`${A}/admin/freefields/list/cascades_list/:field`, ({ params, query, body }) => ({
    items: page(
      // The first of two fields that belong together names the building.
      params['field'] === 'issue_ff_1'
        ? [...new Set(ROOMS.map(({ value }) => value.split(',')[0]!))].map((value) => ({ value }))
        : ROOMS.filter(({ value }) => value.startsWith(body.value_parent ?? '')),
      query,
      ['value'],
      50,
    ),
  }));
};
