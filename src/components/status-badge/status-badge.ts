import { Component, computed, input } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { TranslatePipe } from '@ngx-translate/core';
import { StatusKind, statusOf } from '../../providers/records/statuses';

/** How far a record is: "5. On going". */
@Component({
  selector: 'status-badge',
  imports: [IonBadge, TranslatePipe],
  template: `<ion-badge [color]="known()?.color">{{ status() }}. {{ known()?.key ?? '' | translate }}</ion-badge>`,
})
export class StatusBadge {
  readonly of = input.required<StatusKind>();
  readonly status = input.required<number | string | null | undefined>();

  protected readonly known = computed(() => statusOf(this.of(), this.status()));
}
