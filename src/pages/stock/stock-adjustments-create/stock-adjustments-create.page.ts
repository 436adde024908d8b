import { Component, inject } from '@angular/core';
import type { DocumentStep } from '../../../components/document/document';
import { DOCUMENT_PARTS } from '../../../components/document/document-parts';
import { DocumentState } from '../../../components/document/document-state';
import { AuthProvider } from '../../../providers/session/auth-provider';
import type { CodeName } from '../../../providers/records/code-name';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import type { Opening } from '../../../providers/navigation/pages';
import { toLocalIso } from '../../../providers/server/server-time';
import { WORKFLOWS } from '../../../providers/records/site-config';
import { ADJUSTMENTS, MANY_LINES, StockAdjustment, StockAdjustmentDetail } from '../adjustment';
import { CountedQuantity } from '../counted-quantity';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    /** Without an id it makes a new adjustment. */
    StockAdjustmentsCreatePage: Opening<{ id?: number | string }>;
  }
}

/** A stock adjustment: single parts or a whole stock are counted, and the server's quantities put right. */
@Component({
  selector: 'page-stock-adjustments-create',
  imports: [DOCUMENT_PARTS, CountedQuantity],
  templateUrl: './stock-adjustments-create.page.html',
})
export class StockAdjustmentsCreatePage {
  private readonly auth = inject(AuthProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);

  readonly types = [
    { value: 1, label: 'PUNCTUAL_ADJUSTMENT' },
    { value: 2, label: 'PARTIAL_INVENTORY' },
    { value: 3, label: 'FULL_INVENTORY' },
  ];

  readonly document = new DocumentState<StockAdjustment, StockAdjustmentDetail>({
    kind: 'adjustment',
    path: ADJUSTMENTS,
    blank: () => this.blank(),
    form: ({ adjustment_type, adjustment_location_id, adjustment_description, adjustment_time }) => ({
      adjustment_type,
      adjustment_location_id,
      adjustment_description,
      adjustment_time,
    }),
    isComplete: ({ adjustment_type, adjustment_location_id }) =>
      !!adjustment_type && Number(adjustment_location_id) > 0,
    workflow: WORKFLOWS.validate_adjustments,
    lines: {
      form: (line, { location_code }) => ({
        page: 'StockAdjustmentsSpPage',
        params: { ...line, stock_code: location_code },
      }),
    },
  });

  get hasManyLines(): boolean {
    return this.document.detailsCount >= MANY_LINES;
  }

  get browse(): DocumentStep {
    const label = `${this.dialogCtrl.text('BROWSE_SP_ADJUSTMENT')} (${this.document.detailsCount})`;
    return { label, icon: 'list', run: () => this.openLines() };
  }

  get summary(): string {
    const { adjustment_description, location_code, location_name } = this.document.value;
    return [adjustment_description, `${location_code} ${location_name}`].filter(Boolean).join(', ');
  }

  setStock({ id, code, name }: CodeName): void {
    Object.assign(this.document.value, { adjustment_location_id: id, location_code: code, location_name: name });
  }

  private async openLines(): Promise<void> {
    if (!(await this.navigation.mayOpen('StockAdjustmentsSpPage'))) return;
    const { id: adjustment_id, value } = this.document;
    const params = { adjustment_id, stock_code: value.location_code, lines: this.document.linesWhileOpen() };
    await this.navigation.push('StockAdjustmentsSpListPage', params);
  }

  private blank(): StockAdjustment {
    const { stock } = this.auth.preferences;
    return {
      ...{ adjustment_id: '', adjustment_status: -1, adjustment_type: 1, adjustment_description: '' },
      adjustment_time: toLocalIso(new Date()),
      ...{ adjustment_location_id: stock.id, location_code: stock.code, location_name: stock.name },
    };
  }
}
