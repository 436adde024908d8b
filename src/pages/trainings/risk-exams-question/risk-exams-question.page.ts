import { Component, inject, viewChild } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonContent } from '@ionic/angular/ion-content';
import { IonProgressBar } from '@ionic/angular/ion-progress-bar';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { NumberInput } from '../../../components/form/number-input';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { DialogProvider } from '../../../providers/dialog-provider';
import { API, EamServer, Items } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { answerText, ExamQuestion, ExamQuestionOption, isChoice } from '../exam';
import { ExamQuestionsProvider } from '../exam-questions-provider';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    /** The place of the first question to show in the exam that is under way. */
    RiskExamsQuestionPage: Opening<{ index: number }>;
  }
}

interface ShownOption extends ExamQuestionOption {
  selected?: boolean;
}

const TYPES = {
  checkbox: 'TRAINING_P.CHECKBOX',
  select: 'TRAINING_P.SELECT',
  text: 'TRAINING_P.TEXT',
  number: 'TRAINING_P.NUMBER',
};

/** Asks the questions of an exam, one after the other. */
@Component({
  selector: 'page-risk-exams-question',
  imports: [SCREEN_PARTS, IonBadge, IonCheckbox, IonProgressBar, IonRadio, IonRadioGroup, NumberInput],
  templateUrl: './risk-exams-question.page.html',
  styleUrl: './risk-exams-question.page.css',
})
export class RiskExamsQuestionPage {
  private readonly server = inject(EamServer);
  private readonly navigation = inject(Navigation);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly questionsCtrl = inject(ExamQuestionsProvider);

  private readonly content = viewChild(IonContent);

  index = pageParams<'RiskExamsQuestionPage'>().index;
  question!: ExamQuestion;
  /** With what the field of a text or number begins; what is typed is never written back into it. */
  entered = '';
  readonly options = new LoadedRecord(() => this.loadOptions(this.question));
  readonly saving = new Action();

  protected readonly TYPES = TYPES;
  protected readonly isChoice = isChoice;

  constructor() {
    this.display_question(this.index);
  }

  get count(): number {
    return this.questionsCtrl.questions.length;
  }

  get title(): string {
    return `${this.dialogCtrl.text('TRAINING_P.QUESTION')} ${this.index + 1}/${this.count}`;
  }

  /** What the server has of a choice: its options stand there to choose anew. */
  get given(): string {
    const names = this.questionsCtrl.exam?.answer_names ?? [];
    return isChoice(this.question) ? answerText(this.question, this.question.question_answer_inputted, names) : '';
  }

  get selected(): number | undefined {
    return this.options.value?.find(({ selected }) => selected)?.question_option_id;
  }

  display_question(index: number): void {
    this.index = index;
    this.question = this.questionsCtrl.questions[index];
    const { draft, question_answer_inputted } = this.question;
    this.entered = String((draft === undefined ? question_answer_inputted : draft) ?? '');
    this.options.value = undefined;
    if (isChoice(this.question)) void this.options.load();
    this.questionsCtrl.show(this.question);
    void this.content()?.scrollToTop();
  }

  type(answer: string | number | null): void {
    // What is no number yet is no answer either.
    const isUnread = this.question.question_type === 'number' && typeof answer === 'string';
    this.questionsCtrl.enter(this.question, isUnread ? null : answer);
  }

  /** The other options of a question with one answer are given up. */
  checkOption(options: ShownOption[], id: number): void {
    const isSingle = this.question.question_type === 'select';
    for (const option of options) {
      if (option.question_option_id === id) option.selected = isSingle || !option.selected;
      else if (isSingle) option.selected = false;
    }
    const ids = options.filter(({ selected }) => selected).map(({ question_option_id }) => question_option_id);
    this.questionsCtrl.enter(this.question, ids.length ? ids.join(',') : undefined);
  }

  async confirmAnswer(): Promise<void> {
    await this.saving.run(async () => {
      await this.questionsCtrl.save(this.question);
      if (this.index + 1 < this.count) this.display_question(this.index + 1);
      else await this.navigation.closePage(this);
    }, 'LOADING');
  }

  /** Ticks only what the user has chosen and the server doesn't have yet. */
  private async loadOptions(question: ExamQuestion): Promise<ShownOption[]> {
    const path = `${API}/risks/trainings/${question.question_id}/questions_options/`;
    const { data } = await this.server.get<Items<ExamQuestionOption>>(path);
    this.questionsCtrl.learnNames(data.items);
    const chosen = String(question.draft ?? '').split(',');
    return data.items.map((option) => ({ ...option, selected: chosen.includes(String(option.question_option_id)) }));
  }
}
