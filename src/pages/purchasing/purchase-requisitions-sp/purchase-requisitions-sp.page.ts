import { Component, inject, viewChild } from '@angular/core';
import { DateField } from '../../../components/date-field/date-field';
import type { LineParams } from '../../../components/document/document';
import { LineEditor } from '../../../components/document/line-editor';
import { LineState } from '../../../components/document/line-state';
import type { LinePart } from '../../../components/document/spare-part-chooser';
import { PickerRow } from '../../../components/picker-row/picker-row';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import type { CodeName } from '../../../providers/records/code-name';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { CONFIG } from '../../../providers/records/site-config';
import { RequisitionDetail, REQUISITIONS } from '../requisition';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    /** A new line may come with its part. */
    PurchaseRequisitionsSpPage: Opening<LineParams<RequisitionDetail> & { part?: LinePart }>;
  }
}

/** A line of a requisition: which part is needed, how many, until when and from whom. */
@Component({
  selector: 'page-purchase-requisitions-sp',
  imports: [SCREEN_PARTS, DateField, LineEditor, PickerRow],
  template: `
    <line-editor [of]="line">
      <date-field dateOnly label="REQUESTED_DATE" [(ngModel)]="line.value.requisition_date" />
      <picker-row
        label="SUPPLIER"
        picker="ModalSearchSupplierPage"
        [name]="line.value.supplier"
        (picked)="setSupplier($event)"
      />
      <text-row label="UNIT_PRICE" [unit]="currency" [(value)]="line.value.requisition_estimated_unit_price" />
      <text-row label="REMARKS" capitals="sentences" [(value)]="line.value.requisition_details_remarks" />
    </line-editor>
  `,
})
export class PurchaseRequisitionsSpPage {
  private readonly params = pageParams<'PurchaseRequisitionsSpPage'>();
  private part = this.params.part;
  private readonly editor = viewChild.required<LineEditor<RequisitionDetail>>(LineEditor);
  readonly currency = inject(BasicDataProvider).config(CONFIG.currency);

  readonly line = new LineState<RequisitionDetail>({
    kind: 'requisition',
    path: REQUISITIONS,
    blank: () => this.blank(),
    // A stored line is sent with the id of its requisition.
    form: (line) => (line.requisition_details_id ? { ...line, requisition_id: this.params.document } : line),
    quantity: 'requisition_qty',
    together: ['requisition_estimated_unit_price'],
    freefields: 'pur_requisition_deta',
  });

  ionViewDidEnter(): void {
    if (this.params.part) this.editor().goToQuantity();
  }

  setSupplier({ id, code, name }: CodeName): void {
    Object.assign(this.line.value, { requisition_details_supplier_id: id, supplier: `${code} ${name}` });
  }

  /** Only the first line is for the part that the screen was opened with. */
  private blank(): RequisitionDetail {
    const { part } = this;
    this.part = undefined;
    return {
      ...{ requisition_details_id: '', requisition_qty: '', requisition_date: '' },
      ...{ sp_code: '', sp_name: '', sp_specification: '', sp_storage_bin: '', sp_unit: '' },
      ...{ requisition_estimated_unit_price: '', requisition_details_remarks: '' },
      ...{ supplier: '', requisition_details_supplier_id: null },
      ...part,
    };
  }
}
