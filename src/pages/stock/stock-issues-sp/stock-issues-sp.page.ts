import { Component, inject } from '@angular/core';
import { LineEditor } from '../../../components/document/line-editor';
import { LineState } from '../../../components/document/line-state';
import { FigurePipe } from '../../../components/figure.pipe';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { DialogProvider } from '../../../providers/dialog-provider';
import { pageParams } from '../../../providers/navigation/open-page';
import { ISSUES, StockIssueDetail } from '../issue';
import type { Opening } from '../../../providers/navigation/pages';
import type { LineParams } from '../../../components/document/document';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    StockIssuesSpPage: Opening<LineParams<StockIssueDetail> & { stock_code: string }>;
  }
}

/** A line of an issue: which part goes out, and how many. */
@Component({
  selector: 'page-stock-issues-sp',
  imports: [SCREEN_PARTS, LineEditor],
  providers: [FigurePipe],
  template: `
    <line-editor heading="ADD_SPARE_PART_ISSUE" quantityLabel="ISSUED_QUANTITY" [of]="line" [parts]="parts">
      @if (line.value.sp_code) {
        <ion-item facts>
          <ion-label>{{ 'CURRENT_QUANTITY' | translate }}</ion-label>
          <span slot="end" class="value">{{ line.value.sp_current_quantity | figure }} {{ line.value.sp_unit }}</span>
        </ion-item>
      }
      <text-row label="REMARKS" [(value)]="line.value.issue_details_remarks" />
    </line-editor>
  `,
})
export class StockIssuesSpPage {
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly figure = inject(FigurePipe);

  /** What the part picker offers. */
  readonly parts = { stock_code: pageParams<'StockIssuesSpPage'>().stock_code, list: 'issue' } as const;

  readonly line = new LineState<StockIssueDetail>({
    kind: 'issue',
    path: ISSUES,
    blank: () => ({
      ...{ issue_details_id: '', issue_qty: '', issue_details_remarks: '' },
      ...{ sp_code: '', sp_name: '', sp_specification: '', sp_storage_bin: '', sp_unit: '' },
    }),
    form: ({ sp_code, issue_qty, issue_details_remarks }) => ({ sp_code, issue_qty, issue_details_remarks }),
    quantity: 'issue_qty',
    freefields: 'sp_issue_details',
    obstacle: (line) => this.moreThanThereIs(line),
  });

  /** Nothing is said when the stock isn't known. */
  private moreThanThereIs({ issue_qty, sp_current_quantity, sp_unit }: StockIssueDetail): string | undefined {
    if (!(parseFloat(String(issue_qty)) > parseFloat(String(sp_current_quantity)))) return undefined;
    const [requested, current_qty] = [issue_qty, sp_current_quantity].map((quantity) =>
      this.figure.transform(quantity),
    );
    const values = { issue_qty: requested, current_qty, unit: sp_unit };
    return this.dialogCtrl.text('REQUESTED_QTY_OVER_CURRENT_QTY', values);
  }
}
