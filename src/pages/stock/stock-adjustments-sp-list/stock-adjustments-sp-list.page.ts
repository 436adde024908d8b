import { Component, inject } from '@angular/core';
import type { LineParams } from '../../../components/document/document';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { SegmentBar } from '../../../components/segment-bar/segment-bar';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { sameValue } from '../../../providers/same-value';
import { pickerList } from '../../pickers/picker-list';
import { ADJUSTMENTS, StockAdjustmentDetail } from '../adjustment';
import { CountedQuantity } from '../counted-quantity';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    StockAdjustmentsSpListPage: Opening<
      { adjustment_id: number | string; stock_code: string } & Pick<LineParams<StockAdjustmentDetail>, 'lines'>
    >;
  }
}

/** The lines of an adjustment that has many, in the order of the shelves or of the codes. */
@Component({
  selector: 'page-stock-adjustments-sp-list',
  imports: [SCREEN_PARTS, CountedQuantity, SegmentBar],
  template: `
    <page-header [heading]="('ADJUSTMENT' | translate) + ' ' + params.adjustment_id" />
    <paged-list noRefresh>
      <segment-bar tools [segments]="orders" [(value)]="segment_model" (chosen)="details.initializeList()" />
      <ion-item *listRow="let line of details" button [detail]="false" (click)="openLine(line)">
        <ion-label>
          <h2>{{ line.sp_code }} {{ line.sp_name }}</h2>
          @if (line.sp_storage_bin) {
            <p>{{ 'STORAGE_BIN' | translate }}: {{ line.sp_storage_bin }}</p>
          }
        </ion-label>
        <counted-quantity slot="end" [line]="line" />
      </ion-item>
    </paged-list>
  `,
})
export class StockAdjustmentsSpListPage {
  private readonly navigation = inject(Navigation);
  readonly params = pageParams<'StockAdjustmentsSpListPage'>();

  segment_model = 'sort_1';
  readonly orders = this.orderSegments(inject(DialogProvider).text('STORAGE_BIN'));

  readonly details = pickerList<StockAdjustmentDetail>(
    `${ADJUSTMENTS}/${encodeURIComponent(this.params.adjustment_id)}/details/`,
    (p, q) => ({ p, q, sort: this.segment_model }),
    { offlineWhen: 'failure' },
  );

  constructor() {
    void this.details.initializeList();
  }

  async openLine(line: StockAdjustmentDetail): Promise<void> {
    if (!(await this.navigation.mayOpen('StockAdjustmentsSpPage'))) return;
    const { adjustment_id: document, stock_code, lines } = this.params;
    // The list may have been sorted or searched anew by then.
    const saved = (stored: StockAdjustmentDetail) => {
      const row = this.details.rows.find((other) => sameValue(other.adjustment_details_id, line.adjustment_details_id));
      if (row) Object.assign(row, stored);
    };
    await this.navigation.openModal('StockAdjustmentsSpPage', { document, line, lines, stock_code, saved });
  }

  private orderSegments(bin: string) {
    return [
      { value: 'sort_1', label: 'CODE' },
      { value: 'sort_2', label: `${bin} ↑` },
      { value: 'sort_3', label: `${bin} ↓` },
    ];
  }
}
