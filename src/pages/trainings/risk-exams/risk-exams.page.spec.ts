import { TestBed } from '@angular/core/testing';
import { FakeDialogs } from '../../../testing/fake-dialogs';
import { FakeServer } from '../../../testing/fake-server';
import { provideOpenPage, renderPage } from '../../../testing/render-page';
import { FINISHED, ON_GOING } from '../exam';
import { RiskExamsPage } from './risk-exams.page';

const exam = (exam_status: number, ...answers: (string | null)[]) => {
  const questions = answers.map((question_answer_inputted, at) => ({
    ...{ exam_question_id: at, question_id: at, question_name: `Q${at}`, question_type: 'text' },
    question_answer_inputted,
  }));
  return { data: { item: { exam_id: 3, exam_status }, questions, answer_names: [] } };
};

it.each([
  ['has answered the rest', exam(ON_GOING, 'a', 'b'), ['EXAM_P.VALIDATION']],
  ['has answered some', exam(ON_GOING, 'a', null), ['ERROR']],
  ['has ended it', exam(FINISHED, 'a', null), []],
  ['cannot be asked about', { error: { code: 500 } }, ['ERROR']],
])('an exam is validated by what the server has: another device %s', async (_, reply, asked) => {
  const server = new FakeServer().on('GET /tarvo', exam(ON_GOING, null, null));
  const dialogs = new FakeDialogs();
  TestBed.configureTestingModule({ providers: [provideOpenPage] });
  const page = renderPage(RiskExamsPage, { exam_id: 3 }).componentInstance;
  await vi.waitFor(() => expect(page.record.value).toBeDefined());
  server.on('GET /tarvo', reply);
  await page.ValidExam(page.record.value!);
  expect(dialogs.alerts.map(({ header }) => header)).toEqual(asked);
});
