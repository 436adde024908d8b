import { Component, inject } from '@angular/core';
import type { LineParams } from '../../../components/document/document';
import { LineEditor } from '../../../components/document/line-editor';
import { LineState } from '../../../components/document/line-state';
import { FigurePipe } from '../../../components/figure.pipe';
import { PickerRow } from '../../../components/picker-row/picker-row';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import type { ValueRow } from '../../../components/value-rows';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { IssuedLinePick, RETURNS, StockReturnDetail } from '../return';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    StockReturnsSpPage: Opening<LineParams<StockReturnDetail> & { issue_id: number }>;
  }
}

/** A line of a return: which line of the issue comes back, and how much of it. */
@Component({
  selector: 'page-stock-returns-sp',
  imports: [SCREEN_PARTS, LineEditor, PickerRow],
  providers: [FigurePipe],
  template: `
    <line-editor #editor heading="ADD_SPARE_PART_RETURN" quantityLabel="RETURN_QUANTITY" [of]="line">
      <picker-row
        part
        required
        label="SPARE_PART"
        picker="StockReturnsSpSearchPage"
        [params]="issue"
        [code]="line.value.sp_code"
        [locked]="line.isPartLocked"
        (picked)="editor.choose(returned($event))"
      />
      <value-rows facts [rows]="facts" />
    </line-editor>
  `,
})
export class StockReturnsSpPage {
  private readonly figure = inject(FigurePipe);
  readonly issue = { issue_id: pageParams<'StockReturnsSpPage'>().issue_id };

  readonly line = new LineState<StockReturnDetail>({
    kind: 'return',
    path: RETURNS,
    blank: () => ({
      ...{ return_details_id: null, return_qty: '', issue_details_id: null },
      ...{ sp_code: '', sp_name: '', sp_specification: '', sp_storage_bin: '', sp_unit: '' },
    }),
    form: ({ sp_code, return_qty, issue_details_id }) => ({ sp_code, return_qty, issue_details_id }),
    quantity: 'return_qty',
    together: ['issue_details_id'],
    obstacle: ({ return_qty, issue_qty }) =>
      parseFloat(String(return_qty)) > parseFloat(String(issue_qty))
        ? 'RETURN_P.RETURNED_QTY_IS_HIGHER_THAN_ISSUE'
        : undefined,
  });

  get facts(): ValueRow[] {
    const { sp_name, sp_specification, sp_storage_bin, issue_qty, sp_unit } = this.line.value;
    const limit: ValueRow[] = issue_qty == null ? [] : [['ISSUED_QUANTITY', this.figure.transform(issue_qty), sp_unit]];
    return [['SPARE_PART_NAME', sp_name, sp_specification], ['STORAGE_BIN', sp_storage_bin], ...limit];
  }

  /** What was returned before can't come back again. */
  returned(pick: IssuedLinePick): Partial<StockReturnDetail> {
    return {
      sp_code: pick.code,
      sp_name: pick.name,
      sp_specification: pick.specification,
      sp_storage_bin: pick.storage_bin,
      sp_unit: pick.unit,
      issue_qty: pick.can_be_return ?? pick.issue_qty,
      issue_details_id: pick.issue_details_id,
    };
  }
}
