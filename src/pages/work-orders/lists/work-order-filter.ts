import type { WorkOrderFilter } from '../../../providers/session/preferences';

export function noFilter(page: WorkOrderFilter['page']): WorkOrderFilter {
  return { types: [], priorities: [], specialities: [], status: [], page };
}

/** How every list sends its filter. */
export function filterQuery({ types, priorities, specialities, status = [] }: WorkOrderFilter) {
  return {
    types: types.join(','),
    priorities: priorities.join(','),
    specialities: specialities.join(','),
    status: status.join(','),
  };
}

export function isFiltering(filter: WorkOrderFilter): boolean {
  return Object.values(filterQuery(filter)).some(Boolean);
}
