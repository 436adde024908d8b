import { Component, inject, input } from '@angular/core';
import type { DocumentState } from '../../components/document/document-state';
import { SCREEN_PARTS } from '../../components/screen-parts';
import { DialogProvider } from '../../providers/dialog-provider';
import { API, EamServer } from '../../providers/server/eam-server';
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

const PURCHASE_ORDERS = 15;
const WRITE = { timeout: 20_000 };

/**
 * The approval of a purchase order in several steps. The server knows the steps and who answers them; the phone shows
 * what it is told. Made as the screen's field.
 */
export class OrderApproval {
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);

  wk_remarks = '';

  constructor(private readonly document: () => DocumentState<PurchaseOrder, PurchaseOrderDetail>) {}

  get workflows(): WorkflowStep[] {
    return this.state.workflows ?? [];
  }

  get wk_buttons(): WorkflowButton[] {
    return this.state.wk_buttons ?? [];
  }

  async start(): Promise<void> {
    await this.send('process_workflow_init', () => ({}));
  }

  async answer(wk_result: string | number): Promise<void> {
    let sent = '';
    const isDone = await this.send('process_workflow', () => {
      sent = this.wk_remarks;
      const { order_next_workflow_id: workflow_id } = this.document().value;
      return { workflow_id, wk_result, wk_remarks: sent };
    });
    if (isDone && this.wk_remarks === sent) this.wk_remarks = '';
  }

  private get state(): ApprovalState {
    return (this.document().record.value ?? {}) as ApprovalState;
  }

  private async send(resource: string, answer: () => object): Promise<boolean> {
    const isDone = await this.document().step({
      ask: () => this.dialogCtrl.stdConfirm('CONFIRM', 'ARE_YOU_SURE', 'OK', 'CANCEL'),
      send: () => {
        const body = { wk_page_id: PURCHASE_ORDERS, wk_record_id: this.document().id, ...answer() };
        return this.server.post(`${API}/admin/${resource}/`, body, WRITE);
      },
    });
    if (isDone) void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
    return isDone;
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
          <ion-item lines="none" [inert]="order().record.isChanging">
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
                [disabled]="order().busy"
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
