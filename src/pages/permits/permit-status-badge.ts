import { Component, input } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { TranslatePipe } from '@ngx-translate/core';
import { colorBadge } from '../work-orders/work-order-status';
import { permitStatusKey } from './permit-status';

/** The status of a work permit: "5. On-going". */
@Component({
  selector: 'permit-status-badge',
  imports: [IonBadge, TranslatePipe],
  template: `
    <ion-badge [color]="colorBadge(status()) || undefined">
      {{ status() }}. {{ permitStatusKey(status()) | translate }}
    </ion-badge>
  `,
})
export class PermitStatusBadge {
  readonly status = input.required<number | string>();

  protected readonly colorBadge = colorBadge;
  protected readonly permitStatusKey = permitStatusKey;
}
