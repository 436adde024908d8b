import { Component, inject } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Navigation } from '../../../providers/navigation/navigation';
import { WORK_ORDER_STATUSES } from '../work-order-status';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalWoStatusPage: Opening<Record<string, never>, { wo_status: number }>;
  }
}

/** Asks what the work waits for. */
@Component({
  selector: 'page-modal-wo-status',
  imports: [SCREEN_PARTS],
  template: `
    <h2>{{ 'STATUS' | translate }}</h2>
    <ion-list>
      @for (choice of choices; track choice.status) {
        <ion-item button [detail]="false" (click)="selectStatus(choice.status)">
          <ion-label>{{ choice.status }}. {{ choice.key | translate }}</ion-label>
        </ion-item>
      }
    </ion-list>
    <ion-button expand="block" fill="clear" (click)="dismiss()">{{ 'CLOSE' | translate }}</ion-button>
  `,
  styles: `
    h2 {
      margin: 16px;
      font-size: 1.125rem;
    }
  `,
})
export class ModalWoStatusPage {
  private readonly navigation = inject(Navigation);

  readonly choices = WORK_ORDER_STATUSES.filter(({ status }) => [1, 2, 4].includes(status));

  selectStatus(wo_status: number): void {
    void this.navigation.closePage<'ModalWoStatusPage'>(this, { wo_status });
  }

  dismiss(): void {
    void this.navigation.closePage<'ModalWoStatusPage'>(this);
  }
}
