import { Component, inject } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { RecordHead } from '../../../components/record-head';
import { RecordSection } from '../../../components/record-section/record-section';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { statusOf } from '../../../providers/records/statuses';
import { day, freefieldRows, ValueRow } from '../../../components/value-rows';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Data, EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import {
  answerText,
  CREATED,
  Exam,
  ExamHandBack,
  ExamQuestion,
  EXAMS,
  FINISHED,
  isAnswered,
  isSameAnswer,
  ON_GOING,
} from '../exam';
import { ExamQuestionsProvider, ExamRecord, nextQuestion } from '../exam-questions-provider';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    RiskExamsPage: Opening<{ exam_id: number }>;
  }
}

/** Enough for an alert: the others follow once these are answered. */
const MOST_NAMED = 5;

/** One exam: its questions, their answers, and the result. */
@Component({
  selector: 'page-risk-exams',
  imports: [SCREEN_PARTS, IonBadge, RecordHead, RecordSection],
  templateUrl: './risk-exams.page.html',
  styleUrl: './risk-exams.page.css',
})
export class RiskExamsPage {
  private readonly server = inject(EamServer);
  private readonly navigation = inject(Navigation);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly questionsCtrl = inject(ExamQuestionsProvider);
  private readonly freefields = inject(BasicDataProvider).getFreefields('risk_training');
  private readonly path = `${EXAMS}/${pageParams<'RiskExamsPage'>().exam_id}`;

  readonly record = new LoadedRecord(async () => {
    const { data } = await this.server.get<Data<ExamRecord>>(this.path);
    return this.questionsCtrl.restore(data);
  });

  protected readonly CREATED = CREATED;
  protected readonly ON_GOING = ON_GOING;
  protected readonly FINISHED = FINISHED;
  protected readonly isAnswered = isAnswered;
  protected readonly answerText = answerText;
  protected readonly nextQuestion = nextQuestion;

  constructor() {
    void this.record.load();
  }

  protected rows(exam: Exam): ValueRow[] {
    return [
      ['EXAM_P.ID', exam.exam_id],
      ['RESPONSIBLE', exam.training_responsible],
      ...freefieldRows(this.freefields, exam),
      ['EXAM_P.TARGET_DATE', day(exam.exam_target_date)],
    ];
  }

  /** "5. On going"; what the app doesn't know has the server's own word. */
  protected statusName({ exam_status, exam_status_name }: Exam): string {
    const known = statusOf('exam', exam_status);
    return `${exam_status}. ${known ? this.dialogCtrl.text(known.key) : exam_status_name}`;
  }

  protected hasPassed({ exam_total_score, exam_target_score }: Exam): boolean {
    return Number(exam_total_score) >= Number(exam_target_score);
  }

  protected isRight({ question_answer_inputted, question_answer_expected }: ExamQuestion): boolean {
    return isSameAnswer(question_answer_inputted, question_answer_expected);
  }

  protected done({ questions }: ExamRecord): number {
    return questions.filter(isAnswered).length;
  }

  async StartExam(): Promise<void> {
    await this.changeStatus('EXAM_P.START_EXAM', ON_GOING);
  }

  async ValidExam(exam: ExamRecord): Promise<void> {
    let latest = exam;
    if (this.whatIsMissing(exam)) {
      // It may have been answered, or ended, on another device.
      latest = await this.dialogCtrl.whileLoading(this.record.look()).catch(() => exam);
      if (latest.item.exam_status === FINISHED) return;
    }
    const missing = this.whatIsMissing(latest);
    if (missing) await this.dialogCtrl.stdAlert('ERROR', missing, 'OK');
    else await this.changeStatus('EXAM_P.VALIDATION', FINISHED);
  }

  /** For the list below. */
  handBack(): ExamHandBack | undefined {
    const exam = this.record.value?.item;
    return exam && { kind: 'exam', id: exam.exam_id, status: exam.exam_status };
  }

  async openQuestion(exam: ExamRecord, index: number): Promise<void> {
    if (exam.item.exam_status !== ON_GOING || this.record.isChanging) return;
    this.questionsCtrl.exam = exam;
    await this.navigation.openModal('RiskExamsQuestionPage', { index });
  }

  /** Names the questions that the server has no answer for, or not the latest. */
  private whatIsMissing({ questions }: ExamRecord): string {
    const named = (text: string, isMeant: (question: ExamQuestion) => boolean) => {
      const lines = questions.flatMap((question, at) =>
        isMeant(question) ? [`${at + 1}. ${question.question_name}`] : [],
      );
      const more = lines.length > MOST_NAMED ? ['…'] : [];
      return lines.length ? [this.dialogCtrl.text(text), ...lines.slice(0, MOST_NAMED), ...more].join('\n') : '';
    };
    const isOpen = (question: ExamQuestion) => !isAnswered(question) && question.draft === undefined;
    return [
      named('EXAM_P.SOME_ANSWERS_ARE_NOT_SENT', ({ draft }) => draft !== undefined),
      named('EXAM_P.SOME_QUESTIONS_ARE_NOT_ANSWERED', isOpen),
    ]
      .filter(Boolean)
      .join('\n\n');
  }

  private async changeStatus(title: string, value: number): Promise<void> {
    await this.record.change({
      ask: () => this.dialogCtrl.stdConfirm(title, 'ARE_YOU_SURE', 'OK', 'CANCEL'),
      send: () => this.server.patch(this.path, { field: 'exam_status', value }, { timeout: 10_000 }),
      about: ({ item }) => item,
    });
  }
}
