import { Component, computed, input } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';

/** Whether a tool is out or back. */
@Component({
  selector: 'movement-icon',
  imports: [IonBadge, IonIcon, TranslatePipe],
  template: `
    <ion-badge
      role="img"
      [color]="isOut() ? 'warning' : 'success'"
      [attr.aria-label]="(isOut() ? 'TOOL_ISSUED' : 'TOOL_IN_STOCK') | translate"
    >
      <ion-icon [name]="isOut() ? 'arrow-up' : 'arrow-down'" />
    </ion-badge>
  `,
  styles: `
    ion-icon {
      display: block;
      font-size: 20px;
    }
  `,
})
export class MovementIcon {
  /** Of the last movement: 0 an issue, 1 a return. */
  readonly nature = input.required<number | string>();
  protected readonly isOut = computed(() => Number(this.nature()) === 0);
}
