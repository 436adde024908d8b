import { notificationTarget } from './notification-target';

const about = (type: string, id: string | number) => ({ read: true, time: '', alert: 'Look', type, id, identifier: 7 });

describe('notificationTarget', () => {
  it.each([
    ['list_wo_resp', 0, 'WoListPage', { page: 'responsible', notAllocated: 1 }],
    ['list_mr', 0, 'MrListPage', { page: 'to_val' }],
    ['wo', '4001', 'WoExecutePage', { id: 4001 }],
    ['sp', 'X-1', 'StockSparePartsPage', { code: 'X-1' }],
    ['sp', 4205, 'StockSparePartsPage', { code: '4205' }],
    ['permit', '12', 'WoPermitsPage', { permit_id: 12 }],
    ['asset_movement', 'X-1', 'AssetRegisterMovementPage', { asset_code: 'X-1' }],
  ])('opens %s %s in %s', (type, id, page, params) => {
    expect(notificationTarget(about(type, id))).toEqual({ page, params });
  });

  it.each(['test', 'constructor'])('opens nothing for %s', (type) => {
    expect(notificationTarget(about(type, 1))).toBeUndefined();
  });
});
