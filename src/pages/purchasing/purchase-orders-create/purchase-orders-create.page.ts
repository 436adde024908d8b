import { Component, inject } from '@angular/core';
import { DeclinedNote } from '../../../components/document/declined-note';
import type { DocumentStep } from '../../../components/document/document';
import { DOCUMENT_PARTS } from '../../../components/document/document-parts';
import { DocumentState } from '../../../components/document/document-state';
import type { ValueRow } from '../../../components/value-rows';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import type { CodeName } from '../../../providers/records/code-name';
import { EamServer } from '../../../providers/server/eam-server';
import type { Opening } from '../../../providers/navigation/pages';
import { CONFIG, WORKFLOWS } from '../../../providers/records/site-config';
import { Money } from '../money';
import { ORDERS, pathByCode, PurchaseOrder, PurchaseOrderDetail } from '../order';
import { OrderApproval, OrderApprovalSection } from '../order-approval';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    /** A new order without an id. */
    PurchaseOrdersCreatePage: Opening<{ id?: number | string }>;
  }
}

const WRITE = { timeout: 20_000 };
const SUBMITTED = 5;

/** A purchase order: its supplier, its lines, and its way through the approval. */
@Component({
  selector: 'page-purchase-orders-create',
  imports: [DOCUMENT_PARTS, DeclinedNote, OrderApprovalSection],
  templateUrl: './purchase-orders-create.page.html',
  styles: `
    /* Quantity and price stay whole, however long the part's name is. */
    p {
      flex: none;
      max-width: 45%;
      margin: 0;
      margin-inline-start: 12px;
      text-align: end;
      color: var(--ion-color-medium);
    }
  `,
})
export class PurchaseOrdersCreatePage {
  private readonly server = inject(EamServer);
  private readonly auth = inject(AuthProvider);
  private readonly money = inject(Money);

  /** The server leads the order through several steps; else one person validates it. */
  readonly hasApproval = Number(inject(BasicDataProvider).config(CONFIG.order_approval).split(',')[0]) === 1;
  readonly approval = new OrderApproval(() => this.document);

  readonly document: DocumentState<PurchaseOrder, PurchaseOrderDetail> = new DocumentState({
    kind: 'order',
    path: ORDERS,
    blank: () => this.blank(),
    form: (order) => this.form(order),
    newDocument: (order) => ({ ...this.form(order), order_status: order.order_status }),
    isComplete: ({ supplier_id }) => !!supplier_id,
    workflow: WORKFLOWS.validate_orders,
    lines: {
      form: (params) => ({ page: 'PurchaseOrdersSpPage', params }),
      isOpen: ({ order_status }) => order_status < SUBMITTED,
    },
  });

  /** While the steps of the approval are answered, the order stays as it was submitted. */
  get isEditable(): boolean {
    const { isOpen, status } = this.document;
    return isOpen && !(this.hasApproval && status >= SUBMITTED);
  }

  /** Whoever can't validate the order himself hands it on. */
  get submitsNext(): boolean {
    const { canGoOn, mayValidate, status } = this.document;
    return canGoOn && !mayValidate && status === 0;
  }

  get submitLabel(): string {
    return this.hasApproval ? 'SUBMIT_WORKFLOW' : 'SUBMIT';
  }

  get summary(): string {
    const { supplier_code, supplier_name, order_description } = this.document.value;
    return [`${supplier_code} ${supplier_name}`, order_description].filter(Boolean).join(' – ');
  }

  get origin(): ValueRow[] {
    const { order_creator, order_creation_time } = this.document.value;
    return [
      ['CREATOR', order_creator],
      ['CREATION_TIME', this.auth.convertTime(order_creation_time)],
    ];
  }

  get steps(): DocumentStep[] {
    const { details, mayValidate, status } = this.document;
    if (!this.isEditable || !details.length) return [];
    const submit: DocumentStep = { label: this.submitLabel, icon: 'person', run: () => this.submit() };
    const add: DocumentStep = { label: 'ADD_SPARE_PART', icon: 'add', run: () => this.document.openModalSP() };
    const decline: DocumentStep = { label: 'DECLINE', icon: 'ban', color: 'danger', run: () => this.decline() };
    return [
      ...(this.submitsNext ? [] : [submit]),
      // Who judges it may complete it, but changes none of its lines.
      ...(mayValidate > 0 && !this.hasApproval ? [...(status === SUBMITTED ? [add] : []), decline] : []),
    ];
  }

  totalOf(lines: PurchaseOrderDetail[]): string {
    return this.money.total(lines.map((line) => ({ quantity: line.order_qty, price: line.order_unit_price })));
  }

  setSupplier({ id, code, name }: CodeName): void {
    Object.assign(this.document.value, { supplier_id: id, supplier_code: code, supplier_name: name });
  }

  setLocation({ id, code, name }: CodeName): void {
    Object.assign(this.document.value, { order_location_id: id, location: `${code} ${name}` });
  }

  protected submit(): Promise<void> {
    if (this.hasApproval) return this.approval.start();
    const picker = { page: 'ModalSearchEmployeePage', params: { workflow: WORKFLOWS.validate_orders } } as const;
    return this.document.submit(picker, ({ id: submit_to }) => {
      const { value, code } = this.document;
      return this.server.put(pathByCode(code), { ...value, order_status: SUBMITTED, submit_to }, WRITE);
    });
  }

  private decline(): Promise<void> {
    const path = `${pathByCode(this.document.code)}/cancel`;
    return this.document.decline((order_cancel_description) =>
      this.server.post(path, { order_cancel_description }, WRITE),
    );
  }

  private form({ supplier_id, order_location_id, order_description, order_status }: PurchaseOrder) {
    // What is new is stored as created.
    return { supplier_id, order_location_id, order_description, order_status: Math.max(order_status, 0) };
  }

  private blank(): PurchaseOrder {
    const { location } = this.auth.preferences;
    return {
      ...{ order_id: '', order_code: '', order_status: -1, order_description: '' },
      ...{ order_location_id: location.id, location: `${location.code} ${location.name}` },
      ...{ supplier_id: '', supplier_code: '', supplier_name: '' },
      ...{ order_creator: '', order_creation_time: '', submit_to: null },
      ...{ order_cancelled_by: '', order_cancelled_time: '', order_cancel_description: '' },
      ...{ order_validator: null, order_validation_time: null },
      ...{ order_next_workflow_id: null, workflow_name: null, wf_can_sign: false },
    };
  }
}
