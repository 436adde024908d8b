import type { HandBack } from '../../providers/navigation/open-page';
import { API } from '../../providers/server/eam-server';

export const EXAMS = `${API}/risks/exams`;

export const CREATED = 0;
export const ON_GOING = 5;
export const FINISHED = 6;

/** What the list knows of an exam. */
export interface ExamRow {
  exam_id: number;
  exam_name: string;
  exam_status: number;
}

/** What the list learns from the sheet of an exam. */
export interface ExamHandBack extends HandBack {
  kind: 'exam';
  status: number;
}

/** An exam; the site's own fields stand beside these members. */
export interface Exam extends ExamRow {
  exam_status_name: string;
  exam_target_score: number;
  exam_total_score: number | null;
  exam_target_date: string;
  training_responsible: string;
}

/**
 * Text or number as typed, the id of the chosen option, or the ids of the ticked ones, joined by commas in the order
 * of the options. Null while nothing is answered; an empty text is an answer.
 */
export type Answer = string | number | null;

export interface ExamQuestion {
  /** Of the question in this exam. */
  exam_question_id: number;
  /** Of the question in the bank, which has the options. */
  question_id: number;
  question_name: string;
  question_type: 'text' | 'number' | 'select' | 'checkbox';
  /** What the server has. */
  question_answer_inputted?: Answer;
  question_answer_expected?: Answer;
  /** What the user has entered since, and the server doesn't have. */
  draft?: Answer;
  /** An answer was sent and nothing came back: the server may have it or not. */
  isUnsure?: boolean;
}

export interface ExamQuestionOption {
  question_option_id: number;
  question_option_name: string;
}

export function isChoice({ question_type }: ExamQuestion): boolean {
  return question_type === 'select' || question_type === 'checkbox';
}

export function isAnswered({ question_answer_inputted }: ExamQuestion): boolean {
  return question_answer_inputted != null;
}

/** A number may come as text. Ids in another order are another answer. */
export function isSameAnswer(one: Answer | undefined, other: Answer | undefined): boolean {
  if (one == null || other == null) return (one ?? null) === (other ?? null);
  if (typeof one === typeof other) return one === other;
  return [one, other].every((answer) => String(answer).trim()) && Number(one) === Number(other);
}

/** An answer as people read it. */
export function answerText(question: ExamQuestion, answer: Answer | undefined, names: ExamQuestionOption[]): string {
  if (answer == null) return '';
  if (!isChoice(question)) return String(answer);
  return String(answer)
    .split(',')
    .flatMap((id) => names.filter(({ question_option_id }) => question_option_id === parseInt(id, 10)))
    .map(({ question_option_name }) => question_option_name)
    .join(', ');
}
