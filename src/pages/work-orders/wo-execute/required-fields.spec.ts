import type { Freefield } from '../../../providers/records/basic-data';
import { blankWorkOrder } from '../work-order';
import { emptyBeforeStart, isFFdisplayed, isFFreq } from './required-fields';

type Marks = Partial<Pick<Freefield, 'status' | 'required'>>;

const wo = { ...blankWorkOrder(1), type_code: 'CM02' };
const field = (marks: Marks) => ({ name: 'wo_ff_1', required: 0, ...marks });

it.each<[status: unknown, shown: boolean]>([
  [undefined, true],
  [null, true],
  [1, true],
  ['1', true],
  [0, false],
  ['0', false],
  ['CM01,CM02', true],
  ['CM01', false],
  ['confirm', false],
])('a free field with the status %o shows: %o', (status, shown) => {
  expect(isFFdisplayed(field({ status } as Marks), wo)).toBe(shown);
});

it.each<[required: unknown, isRequired: boolean, blocksStart: boolean]>([
  [0, false, false],
  [null, false, false],
  ['start', false, false],
  [1, true, false],
  ['1,start', true, true],
  ['CM02', true, false],
  ['CM01,CM02,start', true, true],
  ['CM01,start', false, false],
])('a free field with the mark %o is required: %o, before the start: %o', (required, isRequired, blocksStart) => {
  const marked = field({ required, status: 0 } as Marks);
  expect(isFFreq(marked, wo)).toBe(isRequired);
  // What comes before it in the list changes nothing, nor that it doesn't show.
  const fields = [field({ required: null } as never), marked];
  expect(emptyBeforeStart(fields, { ...wo, wo_ff_1: '' })).toEqual(blocksStart ? [marked] : []);
  expect(emptyBeforeStart(fields, { ...wo, wo_ff_1: '0' })).toEqual([]);
});
