import { withHandBack, WorkOrderHandBack } from './work-order-list-item';

const ROWS = [
  { id: 1, name: 'Pump', status: 3, time: '2026-01-05 08:00:00', asset: 'P1 Pump' },
  { id: 2, name: 'Belt', status: 3, time: '', asset: 'B1 Belt' },
];

describe('withHandBack', () => {
  it.each<[string, Omit<WorkOrderHandBack, 'kind'>, object[] | undefined]>([
    [
      'changes the right row alone',
      { id: '1', name: 'Pump 2', status: 5, time: 0 },
      [{ name: 'Pump 2', status: 5, time: '' }, {}],
    ],
    ['keeps what it is not told', { id: 2, status: 4 }, [{}, { status: 4 }]],
    ['removes an archived work order', { id: 1, status: 8 }, [{ id: 2 }]],
    ['removes a cancelled work order', { id: 2, status: 9 }, [{ id: 1 }]],
    ['knows nothing of a foreign one', { id: 3, status: 5 }, undefined],
  ])('%s', (_, back, expected) => {
    const rows = withHandBack(ROWS, { kind: 'wo', ...back });
    const whole = expected?.map((row, at) => ({
      ...('id' in row ? ROWS.find(({ id }) => id === row.id) : ROWS[at]),
      ...row,
    }));
    expect(rows).toEqual(whole);
  });
});
