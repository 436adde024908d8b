import { Component, inject, input } from '@angular/core';
import { SCREEN_PARTS } from '../../components/screen-parts';
import { Navigation } from '../../providers/navigation/navigation';
import { openWorkOrder } from './open-work-order';
import { RecordSection } from '../../components/record-section/record-section';
import type { LinkedWorkOrder } from './work-order';

/** The work orders before and after one; nothing where there are none. */
@Component({
  selector: 'linked-work-orders',
  imports: [SCREEN_PARTS, RecordSection],
  template: `
    @for (list of lists; track list.title) {
      @if (list.rows.length) {
        <record-section [heading]="list.title" [summary]="list.rows.length" [open]="open()">
          @for (wo of list.rows; track wo.id) {
            <ion-item button (click)="openFollowUpWo(wo)">
              <ion-label>{{ wo.id }} {{ wo.name }}</ion-label>
              <status-badge of="work_order" slot="end" [status]="wo.status" />
            </ion-item>
          }
        </record-section>
      }
    }
  `,
})
export class LinkedWorkOrders {
  private readonly navigation = inject(Navigation);

  readonly previous = input.required<LinkedWorkOrder[]>();
  readonly followUps = input.required<LinkedWorkOrder[]>();
  readonly open = input(false);

  protected get lists(): { title: string; rows: LinkedWorkOrder[] }[] {
    return [
      { title: 'PREVIOUS_WORK_ORDER', rows: this.previous() },
      { title: 'FOLLOW_UP_WORK_ORDERS', rows: this.followUps() },
    ];
  }

  openFollowUpWo(wo: LinkedWorkOrder): void {
    void openWorkOrder(this.navigation, wo);
  }
}
