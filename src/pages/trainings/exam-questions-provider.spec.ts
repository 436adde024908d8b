import { TestBed } from '@angular/core/testing';
import { FakeServer } from '../../testing/fake-server';
import { answerText, ExamQuestion, FINISHED, isSameAnswer, ON_GOING } from './exam';
import { ExamQuestionsProvider, ExamRecord, nextQuestion } from './exam-questions-provider';

const question = (id: number, more: Partial<ExamQuestion> = {}): ExamQuestion => ({
  exam_question_id: id,
  question_id: id,
  question_name: '',
  question_type: 'text',
  question_answer_inputted: null,
  ...more,
});

const exam = (questions: ExamQuestion[], exam_status = ON_GOING) =>
  ({ item: { exam_id: 3, exam_status }, questions, answer_names: [] }) as unknown as ExamRecord;

describe('ExamQuestionsProvider', () => {
  const open = async (record: ExamRecord) => {
    const provider = TestBed.inject(ExamQuestionsProvider);
    provider.exam = await provider.restore(record);
    return { provider, questions: provider.questions };
  };

  /** The app is killed: only the device's storage stays. */
  const restart = () => (TestBed.inject(ExamQuestionsProvider).exam = undefined);

  it('keeps over a restart what the server does not have, until it has it', async () => {
    const server = new FakeServer().on('PATCH /tarvo', () => Promise.reject(new TypeError('lost')));
    const { provider, questions } = await open(exam([question(1), question(2), question(4)]));
    provider.show(questions[1]);
    provider.enter(questions[1], 'half');
    await expect(provider.save(questions[1])).rejects.toThrow();
    provider.enter(questions[2], '');
    expect(questions.map(({ question_answer_inputted }) => question_answer_inputted)).toEqual([null, null, null]);

    restart();
    const again = await open(exam([question(1), question(2), question(4)]));
    expect(again.questions.map(({ draft }) => draft)).toEqual([undefined, 'half', '']);
    expect(nextQuestion(again.provider.exam!)).toBe(1);
    server.on('PATCH /tarvo', { data: {} });
    await again.provider.save(again.questions[1]);
    expect(server.requests.at(-1)!.body).toEqual({ field: 'question_answer_inputted', value: 'half' });
    expect(again.questions[1]).toMatchObject({ question_answer_inputted: 'half', draft: undefined });

    restart();
    // The reply to the third answer was lost, but the server has it.
    const last = await open(exam([question(1), question(2), question(4, { question_answer_inputted: '' })]));
    expect(last.questions.map(({ draft }) => draft)).toEqual([undefined, undefined, undefined]);

    await open(exam([question(1)], FINISHED));
    expect((await open(exam([question(1)]))).provider.exam!.current).toBeUndefined();
  });

  it('sends the former answer again when a newer one may have reached the server', async () => {
    new FakeServer().on('PATCH /tarvo', () => Promise.reject(new TypeError('lost')));
    const { provider, questions } = await open(exam([question(1, { question_answer_inputted: '7' })]));
    provider.enter(questions[0], '8');
    provider.enter(questions[0], '7');
    expect(questions[0].draft).toBeUndefined();
    provider.enter(questions[0], '8');
    await expect(provider.save(questions[0])).rejects.toThrow();
    provider.enter(questions[0], undefined);
    expect(questions[0].draft).toBe('7');
  });

  it('sends the answer that it had again when nothing new was entered', async () => {
    const server = new FakeServer().on('PATCH /tarvo', { data: {} });
    const { provider, questions } = await open(exam([question(1), question(2, { question_answer_inputted: '7,9' })]));
    for (const one of questions) await provider.save(one);
    expect(server.requests.map(({ body }) => (body as { value: unknown }).value)).toEqual([null, '7,9']);
  });
});

describe('An exam goes on', () => {
  const done = { question_answer_inputted: 'x' };
  it.each([
    ['at the question that was open', [{}, done, {}, {}], 3, 2],
    ['after it when it is answered', [{}, done, {}, {}], 2, 2],
    ['at what was left out, in the end', [{}, done, done, done], 4, 0],
    ['at an answer that was changed', [done, { ...done, draft: 'y' }, done], undefined, 1],
    ['nowhere when all is done', [done, done], 1, -1],
  ])('%s', (_, questions, current, expected) => {
    const record = exam(questions.map((more, at) => question(at + 1, more)));
    expect(nextQuestion({ ...record, current })).toBe(expected);
  });
});

it.each([
  [5, '5', true],
  ['5', '5.0', false],
  ['1,3', '3,1', false],
  [null, undefined, true],
  ['', null, false],
  [0, '', false],
])('the answers %o and %o are the same: %s', (one, other, expected) => {
  expect(isSameAnswer(one, other)).toBe(expected);
  expect(isSameAnswer(other, one)).toBe(expected);
});

it('answers are read by the names of their options', () => {
  const names = [1, 3].map((id) => ({ question_option_id: id, question_option_name: `Option ${id}` }));
  expect(answerText(question(1, { question_type: 'checkbox' }), '3,1,8', names)).toBe('Option 3, Option 1');
  expect(answerText(question(1, { question_type: 'select' }), 3, names)).toBe('Option 3');
  expect(answerText(question(1, { question_type: 'number' }), 3, names)).toBe('3');
});
