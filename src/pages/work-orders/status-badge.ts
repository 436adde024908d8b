import { Component, input } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { TranslatePipe } from '@ngx-translate/core';
import { colorBadge, statusKey } from './work-order-status';

/** The status of a work order: "5. On going". */
@Component({
  selector: 'wo-status-badge',
  imports: [IonBadge, TranslatePipe],
  template: '<ion-badge [color]="color">{{ status() }}. {{ key | translate }}</ion-badge>',
})
export class WorkOrderStatusBadge {
  readonly status = input.required<number | string>();

  protected get key(): string {
    return statusKey(this.status());
  }

  protected get color(): string | undefined {
    return colorBadge(this.status()) || undefined;
  }
}
