import { Component, inject } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { SegmentBar } from '../../../components/segment-bar/segment-bar';
import { statusOf } from '../../../providers/records/statuses';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import type { Opening } from '../../../providers/navigation/pages';
import type { ExamHandBack, ExamRow } from '../exam';
import { riskList } from '../risk-list';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    RiskExamsListPage: Opening;
  }
}

/** The exams of the user. */
@Component({
  selector: 'page-risk-exams-list',
  imports: [SCREEN_PARTS, SegmentBar],
  template: `
    <page-header heading="MENU.EXAMS" [bell]="false" />
    <paged-list>
      <segment-bar tools scrollable [segments]="segments" [(value)]="segment_model" (chosen)="exams.initializeList()" />
      <ion-item *listRow="let exam of exams" button [detail]="false" (click)="getItem(exam)">
        <ion-label>
          <h2>{{ exam.exam_id }} {{ exam.exam_name }}</h2>
        </ion-label>
        @if (statusOf('exam', exam.exam_status)) {
          <status-badge slot="end" of="exam" [status]="exam.exam_status" />
        }
      </ion-item>
    </paged-list>
  `,
})
export class RiskExamsListPage {
  private readonly navigation = inject(Navigation);
  private readonly dialogCtrl = inject(DialogProvider);

  readonly segments = [
    { value: '', label: 'ALL' },
    { value: '0', label: `0. ${this.dialogCtrl.text('CREATED')}` },
    { value: '5', label: `5. ${this.dialogCtrl.text('ON_GOING')}` },
    { value: '6', label: `6. ${this.dialogCtrl.text('FINISHED')}` },
  ];
  /** "" for all. */
  segment_model = '';
  readonly exams = riskList<ExamRow>('exams', () => ({ exam_status: this.segment_model }));
  protected readonly statusOf = statusOf;

  ionViewWillEnter(): void {
    const back = this.navigation.takeHandBack<ExamHandBack>(this, 'exam');
    this.exams.takeBack(back, (row, { status }) => ({ ...row, exam_status: status }), 'exam_id');
  }

  getItem(exam: ExamRow): void {
    void this.navigation.push('RiskExamsPage', exam);
  }
}
