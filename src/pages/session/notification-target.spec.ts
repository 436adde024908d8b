import { notificationTarget } from './notification-target';

const about = (type: string) => ({ read: true, time: '', alert: 'Look', type, id: 'X-1', identifier: 7 });

describe('notificationTarget', () => {
  it.each([
    ['list_wo_resp', 'WoListPage', { page: 'responsible', notAllocated: 1 }],
    ['list_mr', 'MrListPage', { page: 'to_val' }],
    ['sp', 'StockSparePartsPage', { code: 'X-1' }],
    ['permit', 'WoPermitsPage', { permit_id: 'X-1' }],
    ['order', 'PurchaseOrdersCreatePage', { id: 'X-1' }],
    ['asset_movement', 'AssetRegisterMovementPage', { asset_code: 'X-1' }],
  ])('opens %s in %s', (type, page, params) => {
    expect(notificationTarget(about(type))).toEqual({ page, params });
  });

  it('hands out a copy, since the screens write into what they are given', () => {
    const item = about('wo');
    const target = notificationTarget(item);
    expect(target).toEqual({ page: 'WoExecutePage', params: item });
    expect(target?.params).not.toBe(item);
  });

  it.each(['test', 'constructor'])('opens nothing for %s', (type) => {
    expect(notificationTarget(about(type))).toBeUndefined();
  });
});
