import { Component, inject } from '@angular/core';
import { DateField } from '../../../components/date-field/date-field';
import type { LineParams } from '../../../components/document/document';
import { LineEditor } from '../../../components/document/line-editor';
import { LineState } from '../../../components/document/line-state';
import type { ChosenPart } from '../../../components/document/spare-part-chooser';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import type { ValueRow } from '../../../components/value-rows';
import type { Opening } from '../../../providers/navigation/pages';
import { Money } from '../money';
import { ORDERS, PurchaseOrderDetail } from '../order';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    PurchaseOrdersSpPage: Opening<LineParams<PurchaseOrderDetail>>;
  }
}

/** A line of a purchase order: which part, how many, and at which price. */
@Component({
  selector: 'page-purchase-orders-sp',
  imports: [SCREEN_PARTS, DateField, LineEditor],
  template: `
    <line-editor [of]="line">
      <value-rows facts [rows]="reference" />
      <text-row
        required
        type="number"
        label="UNIT_PRICE"
        [unit]="money.currency"
        [(value)]="line.value.order_unit_price"
      />
      <ion-item>
        <ion-label>{{ 'SUM_PRICE' | translate }}</ion-label>
        <b class="amount" slot="end">{{ total }}</b>
      </ion-item>
      <date-field dateOnly label="REQUESTED_DATE" [(ngModel)]="line.value.order_request_date" />
    </line-editor>
  `,
})
export class PurchaseOrdersSpPage {
  protected readonly money = inject(Money);

  readonly line = new LineState<PurchaseOrderDetail>({
    kind: 'order',
    path: ORDERS,
    blank: () => ({
      ...{ order_details_id: '', order_qty: null, order_unit_price: null, order_request_date: '' },
      ...{ sp_code: '', sp_name: '', sp_specification: '', sp_storage_bin: '', sp_unit: '' },
      ...{ sp_reference: '', sp_reference_id: '' },
    }),
    form: ({ sp_code, order_request_date, order_qty, order_unit_price, sp_reference }) => ({
      ...{ sp_code, order_request_date, order_qty, order_unit_price, sp_reference },
    }),
    quantity: 'order_qty',
    together: ['order_unit_price'],
    isComplete: ({ order_unit_price }) => (order_unit_price ?? '') !== '',
    chosen: (part) => this.referenceOf(part),
  });

  get reference(): ValueRow[] {
    return [['SUPPLIER_REFERENCE', this.line.value.sp_reference]];
  }

  get total(): string {
    const { order_qty: quantity, order_unit_price: price } = this.line.value;
    return this.money.total([{ quantity, price }]);
  }

  /** The supplier's number belongs to one part: with another one he would send the wrong article. */
  private referenceOf({ sp_code }: ChosenPart): Partial<PurchaseOrderDetail> {
    return sp_code === this.line.value.sp_code ? {} : { sp_reference: '', sp_reference_id: '' };
  }
}
