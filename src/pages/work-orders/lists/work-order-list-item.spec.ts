import { withHandBack, WorkOrderHandBack } from './work-order-list-item';

const ROW = { id: 1, name: 'Pump', status: 3, time: '2026-01-05 08:00:00', asset: 'P1 Pump' };

describe('withHandBack', () => {
  it.each<[string, Omit<WorkOrderHandBack, 'kind'>, object | undefined]>([
    ['changes the row', { id: '1', name: 'Pump 2', status: 5, time: 0 }, { name: 'Pump 2', status: 5, time: '' }],
    ['keeps what it is not told', { id: 1, status: 4 }, { status: 4 }],
    ['removes an archived work order', { id: 1, status: 8 }, undefined],
    ['removes a cancelled work order', { id: 1, status: 9 }, undefined],
  ])('%s', (_, back, changes) => {
    expect(withHandBack(ROW, { kind: 'wo', ...back })).toEqual(changes && { ...ROW, ...changes });
  });
});
