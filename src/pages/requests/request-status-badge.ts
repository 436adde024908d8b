import { Component, input } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { TranslatePipe } from '@ngx-translate/core';
import { requestStatusColor, requestStatusKey } from './request';

/** The status of a request: "6. Validated". */
@Component({
  selector: 'mr-status-badge',
  imports: [IonBadge, TranslatePipe],
  template: '<ion-badge [color]="color">{{ status() }}. {{ key | translate }}</ion-badge>',
})
export class RequestStatusBadge {
  readonly status = input.required<number>();

  protected get key(): string {
    return requestStatusKey(this.status());
  }

  protected get color(): string | undefined {
    return requestStatusColor(this.status());
  }
}
