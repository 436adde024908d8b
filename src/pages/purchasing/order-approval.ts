import { Component, inject, input } from '@angular/core';
import type { DocumentState } from '../../components/document/document-state';
import { SCREEN_PARTS } from '../../components/screen-parts';
import { DialogProvider } from '../../providers/dialog-provider';
import { API, Data, EamServer } from '../../providers/server/eam-server';
import type { PurchaseOrder, PurchaseOrderDetail } from './order';

/** An answer that was given to a step. */
export interface WorkflowStep {
  wk_id: number;
  wk_result: string | number;
  wk_name: string | null;
  wk_remarks: string;
  wk_added_by: string;
  wk_added_time: string;
}

/** An answer that the user may give to the step that waits. */
export interface WorkflowButton {
  button_name: string;
  button_result: string | number;
}

/** What loading an order brings of its approval. */
export interface ApprovalState {
  workflows?: WorkflowStep[];
  wk_buttons?: WorkflowButton[];
}

/** The step that waits now, and its answers. */
interface NextStep {
  wk_next_workflow_id: number;
  next_item?: { wf_can_sign: boolean; workflow_name: string };
  wk_buttons?: WorkflowButton[];
}

interface Answered extends NextStep {
  id: number;
  wk_remarks: string;
  user: string;
  time: string;
}

const PURCHASE_ORDERS = 15;
const WRITE = { timeout: 20_000 };

/** In place of a next step: what has become of the order. */
const APPROVED = 888;
const REJECTED = 999;
const SENT_BACK = 0;

/**
 * The approval of a purchase order in several steps. The server knows the steps and who answers them; the phone shows
 * what it is told. Made as the screen's field.
 */
export class OrderApproval {
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);

  workflows: WorkflowStep[] = [];
  wk_buttons: WorkflowButton[] = [];
  wk_remarks = '';

  constructor(private readonly document: () => DocumentState<PurchaseOrder, PurchaseOrderDetail>) {}

  take({ workflows, wk_buttons }: ApprovalState): void {
    this.workflows = workflows ?? this.workflows;
    this.wk_buttons = wk_buttons ?? this.wk_buttons;
    // The answer that seemed lost has arrived with its remarks.
    if (this.wk_remarks && this.workflows.at(-1)?.wk_remarks === this.wk_remarks) this.wk_remarks = '';
  }

  async start(): Promise<void> {
    await this.send(async (record) => {
      const { data } = await this.server.post<Data<NextStep>>(`${API}/admin/process_workflow_init/`, record, WRITE);
      return { order_status: 5, ...this.next(data) };
    });
  }

  async answer(wk_result: string | number): Promise<void> {
    await this.send(async (record) => {
      const { order_next_workflow_id: workflow_id, workflow_name: wk_name } = this.document().value;
      const body = { ...record, workflow_id, wk_result, wk_remarks: this.wk_remarks };
      const { data } = await this.server.post<Data<Answered>>(`${API}/admin/process_workflow/`, body, WRITE);
      const { id: wk_id, wk_remarks, user: wk_added_by, time: wk_added_time } = data;
      this.workflows = [...this.workflows, { wk_id, wk_result, wk_name, wk_remarks, wk_added_by, wk_added_time }];
      this.wk_remarks = '';
      return { ...this.next(data), ...outcome(data) };
    });
  }

  private async send(work: (record: object) => Promise<Partial<PurchaseOrder>>): Promise<void> {
    if (!(await this.dialogCtrl.stdConfirm('CONFIRM', 'ARE_YOU_SURE', 'OK', 'CANCEL'))) return;
    const record = { wk_page_id: PURCHASE_ORDERS, wk_record_id: this.document().id };
    if (await this.document().step(() => work(record))) await this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
  }

  private next({ wk_next_workflow_id, next_item, wk_buttons = [] }: NextStep): Partial<PurchaseOrder> {
    this.wk_buttons = wk_buttons;
    return { order_next_workflow_id: wk_next_workflow_id, ...next_item };
  }
}

function outcome({ wk_next_workflow_id, user, time, wk_remarks }: Answered): Partial<PurchaseOrder> {
  switch (wk_next_workflow_id) {
    case APPROVED:
      return { order_status: 6, order_validator: user, order_validation_time: time };
    case REJECTED:
      return {
        order_status: 9,
        order_cancelled_by: user,
        order_cancelled_time: time,
        order_cancel_description: wk_remarks,
      };
    case SENT_BACK:
      return { order_status: 0 };
    default:
      return {};
  }
}

/** What was answered so far, and the step that waits with its answers. */
@Component({
  selector: 'order-approval',
  imports: [SCREEN_PARTS],
  template: `
    @let approval = of();
    @if (order().status > 0 && approval.workflows.length) {
      <ion-list class="block">
        <ion-list-header>{{ 'MENU.WORKFLOW' | translate }}</ion-list-header>
        @for (step of approval.workflows; track step.wk_id) {
          <ion-item>
            <ion-label>
              <h2>{{ step.wk_name }}</h2>
              {{ 'RESULT' | translate }}: {{ step.wk_result }}
              @if (step.wk_remarks) {
                <br />{{ step.wk_remarks }}
              }
              <p>{{ step.wk_added_time | time }} – {{ step.wk_added_by }}</p>
            </ion-label>
          </ion-item>
        }
      </ion-list>
    }
    @if (order().status === 5) {
      @let value = order().value;
      <ion-list class="block">
        <ion-item lines="none">
          <ion-label>
            <h2>#{{ value.order_next_workflow_id }} – {{ value.workflow_name }}</h2>
          </ion-label>
        </ion-item>
        @if (approval.wk_buttons.length) {
          <ion-item lines="none">
            <ion-textarea
              autoGrow
              autocapitalize="sentences"
              labelPlacement="stacked"
              [label]="'REMARKS' | translate"
              [(ngModel)]="approval.wk_remarks"
            />
          </ion-item>
          <div class="answers">
            @for (button of approval.wk_buttons; track button.button_result) {
              <ion-button
                expand="block"
                fill="outline"
                [disabled]="order().working.busy"
                (click)="approval.answer(button.button_result)"
              >
                {{ button.button_name }}
              </ion-button>
            }
          </div>
        }
      </ion-list>
    }
  `,
  styles: `
    .answers {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: 8px;
      padding: 8px 16px 16px;
    }

    ion-button {
      min-height: 48px;
      margin: 0;
      overflow-wrap: anywhere;
    }
  `,
})
export class OrderApprovalSection {
  readonly of = input.required<OrderApproval>();
  readonly order = input.required<DocumentState<PurchaseOrder, PurchaseOrderDetail>>();
}
