import { Component, inject } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { WorkOrderPrinter } from '../work-order-printer';
import { Closing } from './closing';
import { WorkOrderExecution } from './execution';

/** What is done with a work order as a whole, but for the next step at the foot of the screen. */
@Component({
  selector: 'wo-closing',
  imports: [SCREEN_PARTS],
  template: `
    <ion-list class="block">
      @if (execution.config.config_86) {
        <ion-item button [detail]="false" [disabled]="printing.busy" (click)="print()">
          <ion-icon slot="start" name="print" aria-hidden="true" />
          <ion-label>{{ 'PRINT' | translate }}</ion-label>
        </ion-item>
      }
      @if (closing.canConfirm && closing.next !== 'confirm') {
        <ion-item button [detail]="false" (click)="closing.openModalConfirm()">
          <ion-icon slot="start" name="checkmark-circle" aria-hidden="true" />
          <ion-label>{{ 'CONFIRM_WORK_ORDER' | translate }}</ion-label>
        </ion-item>
      }
      @if (closing.canArchive && closing.next !== 'archive') {
        <ion-item button [detail]="false" [disabled]="closing.isArchiving" (click)="closing.archiveWO()">
          <ion-icon slot="start" name="archive" aria-hidden="true" />
          <ion-label>{{ 'ARCHIVE_WORK_ORDER' | translate }}</ion-label>
        </ion-item>
      }
      @if (closing.canCancel) {
        <ion-item button [detail]="false" [disabled]="closing.isArchiving" (click)="closing.cancelWO()">
          <ion-icon slot="start" name="ban" color="danger" aria-hidden="true" />
          <ion-label color="danger">{{ 'CANCEL_WORK_ORDER' | translate }}</ion-label>
        </ion-item>
      }
    </ion-list>
  `,
})
export class WorkOrderClosing {
  private readonly printer = inject(WorkOrderPrinter);
  protected readonly execution = inject(WorkOrderExecution);
  protected readonly closing = inject(Closing);
  protected readonly printing = new Action();

  print(): void {
    void this.printing.run(() => this.printer.print(this.execution.wo));
  }
}
