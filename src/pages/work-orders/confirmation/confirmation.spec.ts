import { hasTaken } from './confirmation';

const entry = '<strong>Jo - 2026-07-10 08:00</strong><hr><p>Fine</p>';
const finished = { wo_status: 6, wo_confirmation: 3, wo_feedback: entry };

describe('hasTaken', () => {
  it.each([
    ['the work has moved on with it', { wo_confirmation: '3' }, { ...finished, wo_status: 7 }, true],
    ['the same was said before', { wo_confirmation: '3' }, finished, false],
    ['a colleague has judged otherwise', { wo_confirmation: '2' }, { ...finished, wo_status: 7 }, false],
    [
      'the same words are there once more',
      { wo_confirmation: '3', wo_feedback: 'Fine' },
      { ...finished, wo_feedback: entry + entry },
      true,
    ],
    [
      'the words are those of an earlier verdict',
      { wo_confirmation: '3', wo_feedback: 'Fine' },
      { ...finished, wo_status: 7 },
      false,
    ],
  ])('%s', (_, verdict, now, taken) => expect(hasTaken(verdict, now, finished)).toBe(taken));
});
