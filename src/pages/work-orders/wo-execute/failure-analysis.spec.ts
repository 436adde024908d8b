import { blankWorkOrder, WorkOrder } from '../work-order';
import { FAILURE_LEVELS } from '../failure/failure-levels';
import { isCodeMissing, isCommentMissing, isFailureAnalysisFilled } from './failure-analysis';

const [mode] = FAILURE_LEVELS;
const every = <T>(value: T) => ({ fm: value, fmec: value, fc: value, ma: value });
const filled = { fmec_code: 'A', fc_code: 'B', ma_code: 'C' };

/** Of the failure mode; the other levels have their codes. */
it.each<[rule: number, comment: 0 | 1 | 2, wo: Partial<WorkOrder>, marks: string, isFilled: boolean]>([
  [0, 1, { fm_code: null }, '', true],
  [1, 0, { fm_code: null }, 'code', false],
  [1, 0, { fm_code: '' }, '', false],
  [1, 0, { fm_code: 'X' }, '', true],
  [1, 0, { fm_code: null, type_type: 'PREV' }, '', true],
  [2, 1, { fm_code: null }, 'code comment', false],
  [2, 1, { fm_code: null, wo_failure_mode_comment: null }, 'comment', true],
  [2, 1, { fm_code: null, wo_failure_mode_comment: 'Worn' }, '', true],
  [0, 2, { fm_code: 'X' }, 'comment', true],
  [0, 2, { fm_code: 'X', type_type: 'PREV' }, '', true],
])('rule %i, comments %i, %o: marks "%s", filled: %o', (fa_to_be_filled, comment, values, marks, isFilled) => {
  const wo = { ...blankWorkOrder(1), type_type: 'CORR' as const, ...filled, ...values };
  const config = { fa_to_be_filled, comment: every(comment), display: every(true) };
  const marked = [isCodeMissing(mode, wo, config) && 'code', isCommentMissing(mode, wo, config) && 'comment'];
  expect(marked.filter(Boolean).join(' ')).toBe(marks);
  expect(isFailureAnalysisFilled(wo, config)).toBe(isFilled);
});
