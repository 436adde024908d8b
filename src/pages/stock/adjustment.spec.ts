import { differenceOf, StockAdjustmentDetail } from './adjustment';

describe('differenceOf', () => {
  it.each([
    ['12', 10, 2],
    [7, '10', -3],
    ['0', '0', 0],
    [4, '', 4],
    [4, null, 4],
    ['', 10, undefined],
    [null, 10, undefined],
    [4, undefined, undefined],
    ['some', 10, undefined],
  ])('counted %s, expected %s', (adjustment_qty_counted, adjustment_qty_expected, difference) => {
    const line = { adjustment_qty_counted, adjustment_qty_expected } as StockAdjustmentDetail;
    expect(differenceOf(line)).toBe(difference);
  });
});
