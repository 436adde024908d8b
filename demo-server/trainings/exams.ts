import { A, found, need, page, refuse, type Area } from '../core/api';
import type { Person } from '../plant/people';
import { sample, type World } from '../plant/world';
import { bank, type BankQuestion } from './questions';

interface Exam {
  exam_id: number;
  exam_name: string;
  exam_status: number;
  exam_status_name: string;
  exam_target_score: number;
  exam_total_score: number | null;
  exam_target_date: string;
  training_responsible: string;
  training_ff_1: string;
  training_ff_2: string;
  employee: string;
  questions: { id: number; asked: BankQuestion; answer: Answer }[];
}

type Answer = string | number | null;

/** Name, status, day of the target date from today, place in the question bank and number of the questions. */
const EXAMS: [name: string, status: number, day: number, from: number, count: number][] = [
  ['Annual safety exam', 0, 14, 0, 40],
  ['Working on hydraulic units', 0, 7, 0, 4],
  ['Elektrotechnisch unterwiesene Person: Schalten, Sichern und Prüfen an Anlagen bis 1000 V', 0, 30, 21, 8],
  ['Furnace and gas', 5, 3, 9, 6],
  ['Lifting and slinging', 6, -20, 11, 5],
  ['Robots in setting mode', 3, -2, 30, 3],
  ...Array.from({ length: 14 }, (_, at): [string, number, number, number, number] => [
    `Toolbox talk ${14 - at}`,
    6,
    -30 * (at + 1),
    (at * 2) % 36,
    3,
  ]),
];

const isRight = ({ asked, answer }: Exam['questions'][number]) =>
  String(answer ?? '').toLowerCase() === asked.expected.toLowerCase();

const score = (exam: Exam) => exam.questions.filter(isRight).length;

/** Everybody has their own copies. */
const exams = sample((world): Exam[] =>
  world.people
    .filter(({ rights }) => rights[57])
    .flatMap(({ code }, person) =>
      EXAMS.map(([exam_name, exam_status, day, from, count], at) => {
        const exam: Exam = {
          exam_id: 2000 + person * 100 + at,
          exam_name,
          exam_status,
          exam_status_name: exam_status === 3 ? 'Postponed' : '',
          exam_target_score: Math.ceil(count * 0.75),
          exam_total_score: null,
          exam_target_date: world.day(day),
          training_responsible: world.people[3]!.name,
          training_ff_1: 'English',
          training_ff_2: 'Training room 2',
          employee: code,
          questions: bank.slice(from, from + count).map((asked, place) => ({
            id: 100_000 + (person * 100 + at) * 50 + place,
            asked,
            answer:
              exam_status !== 6 ? null : place % 3 === 1 && asked.options.length ? `${asked.id}0` : asked.expected,
          })),
        };
        if (exam_status === 6) exam.exam_total_score = score(exam);
        return exam;
      }),
    ),
);

const own = (world: World, { code }: Person) => exams(world).filter(({ employee }) => employee === code);

function checkAnswer({ kind, options }: BankQuestion, answer: Answer | undefined): Answer {
  if (answer === undefined) throw refuse(400, 'The answer is missing');
  if (answer === null) return null;
  const ids = String(answer).split(',').map(Number);
  const known = ids.every((id) => options.some(({ question_option_id }) => question_option_id === id));
  if (kind === 'number' && !Number.isFinite(Number(answer))) throw refuse(400, 'The answer is not a number');
  if (options.length && (!known || (kind === 'select' && ids.length > 1))) throw refuse(400, 'No such option');
  return answer;
}

export const examRoutes: Area = (api) => {
  api.get(`${A}/risks/exams`, ({ world, user, query }) => {
    need(user, 57);
    const status = query['exam_status'];
    const rows = own(world, user).filter(({ exam_status }) => !status || exam_status === Number(status));
    return {
      items: page(rows, query, ['exam_id', 'exam_name']).map(({ exam_id, exam_name, exam_status }) => ({
        exam_id,
        exam_name,
        exam_status,
      })),
    };
  });

  const find = (world: World, user: Person, id: string | undefined) =>
    found(own(world, user).find(({ exam_id }) => exam_id === Number(id)));

  api.get(`${A}/risks/exams/:id`, ({ world, user, params }) => {
    const { questions, employee: _, ...item } = find(world, user, params['id']);
    const named = new Set(questions.flatMap(({ asked, answer }) => `${asked.expected},${answer ?? ''}`.split(',')));
    return {
      item,
      questions: questions.map(({ id, asked, answer }) => ({
        exam_question_id: id,
        question_id: asked.id,
        question_name: asked.name,
        question_type: asked.kind,
        question_answer_inputted: answer,
        question_answer_expected: asked.expected,
      })),
      answer_names: questions.flatMap(({ asked }) =>
        asked.options.filter(({ question_option_id }) => named.has(String(question_option_id))),
      ),
    };
  });

  api.patch<{ field: string; value: number }>(`${A}/risks/exams/:id`, ({ world, user, params, body }) => {
    const exam = find(world, user, params['id']);
    const from = { 5: 0, 6: 5 }[body.value];
    if (body.field !== 'exam_status' || exam.exam_status !== from) throw refuse(409, 'The exam is in another status');
    if (body.value === 6 && exam.questions.some(({ answer }) => answer === null)) {
      throw refuse(409, 'Some questions are not answered');
    }
    exam.exam_status = body.value;
    if (body.value !== 6) return {};
    exam.exam_total_score = score(exam);
    return { total_score: exam.exam_total_score };
  });

  api.get(`${A}/risks/trainings/:code/questions_options`, ({ params }) => ({
    items: found(bank.find(({ id }) => id === Number(params['code']))).options,
  }));

  api.patch<{ field: string; value?: Answer }>(`${A}/risks/exams_questions/:id`, ({ world, user, params, body }) => {
    const exam = own(world, user).find(({ questions }) => questions.some(({ id }) => id === Number(params['id'])));
    const question = found(exam).questions.find(({ id }) => id === Number(params['id']))!;
    if (found(exam).exam_status !== 5) throw refuse(409, 'The exam is not under way');
    if (body.field !== 'question_answer_inputted') throw refuse(400, 'No such field');
    question.answer = checkAnswer(question.asked, body.value);
  });
};
