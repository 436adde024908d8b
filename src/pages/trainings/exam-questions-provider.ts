import { inject, Injectable } from '@angular/core';
import { AuthProvider } from '../../providers/session/auth-provider';
import { DeviceStorage } from '../../providers/device-storage';
import { API, EamServer } from '../../providers/server/eam-server';
import { isOffline } from '../../providers/server/request-failure';
import { ServiceUrlProvider } from '../../providers/server/service-url-provider';
import { Answer, Exam, ExamQuestion, ExamQuestionOption, FINISHED, isAnswered, isSameAnswer } from './exam';

/** An exam with its questions, as the server gives it. */
export interface ExamRecord {
  item: Exam;
  questions: ExamQuestion[];
  /** The options that the answers refer to, and those that the questions have shown since. */
  answer_names: ExamQuestionOption[];
  /** The question that was open last. */
  current?: number;
}

/** What the device keeps of an exam until the server has it all. */
interface Kept {
  current?: number;
  /** By `exam_question_id`. */
  drafts: Record<number, Answer>;
}

/**
 * The questions of the exam that is under way: the sheet and the question's screen work on the same records. An
 * answer counts as given once the server has it. Until then it is a draft, which outlives the app.
 */
@Injectable({ providedIn: 'root' })
export class ExamQuestionsProvider {
  private readonly server = inject(EamServer);
  private readonly storage = inject(DeviceStorage);
  private readonly auth = inject(AuthProvider);
  private readonly serviceURL = inject(ServiceUrlProvider);

  exam?: ExamRecord;

  get questions(): ExamQuestion[] {
    return this.exam?.questions ?? [];
  }

  /** Adds what the device has kept of an exam to what the server has sent. */
  async restore(exam: ExamRecord): Promise<ExamRecord> {
    if (exam.item.exam_status === FINISHED) {
      await this.forget(exam);
      return exam;
    }
    const kept = await this.storage.get<Kept>(this.key(exam)).catch(() => null);
    for (const question of exam.questions) {
      const draft = kept?.drafts[question.exam_question_id];
      // The server may have taken an answer whose reply was lost.
      if (!isSameAnswer(draft, question.question_answer_inputted)) question.draft = draft;
    }
    return { ...exam, current: kept?.current };
  }

  /** The exam is over: nothing of it stays on the device. */
  async forget(exam: ExamRecord): Promise<void> {
    await this.storage.remove(this.key(exam)).catch(() => undefined);
  }

  /** The question on the screen is where the user goes on after a break. */
  show({ exam_question_id }: ExamQuestion): void {
    if (this.exam) this.exam.current = exam_question_id;
    this.keep();
  }

  /** Takes what the user enters; without an answer, the one before holds again. */
  enter(question: ExamQuestion, answer: Answer = question.question_answer_inputted ?? null): void {
    const isSaved = !question.isUnsure && isSameAnswer(answer, question.question_answer_inputted);
    question.draft = isSaved ? undefined : answer;
    this.keep();
  }

  async save(question: ExamQuestion): Promise<void> {
    const { draft, question_answer_inputted = null } = question;
    const value = draft === undefined ? question_answer_inputted : draft;
    const path = `${API}/risks/exams_questions/${question.exam_question_id}`;
    try {
      await this.server.patch(path, { field: 'question_answer_inputted', value }, { timeout: 10_000 });
    } catch (failure) {
      question.isUnsure ||= isOffline(failure);
      throw failure;
    }
    question.question_answer_inputted = value;
    question.isUnsure = false;
    if (question.draft === draft) question.draft = undefined;
    this.keep();
  }

  learnNames(options: ExamQuestionOption[]): void {
    const names = this.exam?.answer_names ?? [];
    const known = new Set(names.map(({ question_option_id }) => question_option_id));
    names.push(...options.filter(({ question_option_id }) => !known.has(question_option_id)));
  }

  private key({ item }: ExamRecord): string {
    return `exam ${this.serviceURL.purl} ${this.auth.preferences.user.code} ${item.exam_id}`;
  }

  private keep(): void {
    if (!this.exam) return;
    const { questions, current } = this.exam;
    const drafts = questions.flatMap(({ exam_question_id, draft }) =>
      draft === undefined ? [] : [[exam_question_id, draft]],
    );
    const kept: Kept = { current, drafts: Object.fromEntries(drafts) };
    void this.storage.set(this.key(this.exam), kept);
  }
}

/** Where the user goes on: at the question that was open last, or the next that waits for an answer; -1 for none. */
export function nextQuestion({ questions, current }: ExamRecord): number {
  const from = questions.findIndex(({ exam_question_id }) => exam_question_id === current);
  const after = questions.findIndex((question, at) => at >= from && waits(question));
  return after >= 0 ? after : questions.findIndex(waits);
}

function waits(question: ExamQuestion): boolean {
  return !isAnswered(question) || question.draft !== undefined;
}
