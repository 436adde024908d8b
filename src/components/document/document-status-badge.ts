import { Component, computed, input } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { TranslatePipe } from '@ngx-translate/core';
import { colorBadge, statusName } from './document-status';

/** The status of a stock or purchase document: "6. Validated". */
@Component({
  selector: 'document-status-badge',
  imports: [IonBadge, TranslatePipe],
  template: '<ion-badge [color]="color()">{{ status() }}. {{ name() | translate }}</ion-badge>',
})
export class DocumentStatusBadge {
  readonly status = input.required<number | string>();

  protected readonly name = computed(() => statusName(this.status()));
  protected readonly color = computed(() => colorBadge(this.status()));
}
