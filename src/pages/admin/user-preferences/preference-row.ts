import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { TranslatePipe } from '@ngx-translate/core';

/** One thing to do: the whole row is its button. What it holds follows the label. */
@Component({
  selector: 'preference-row',
  imports: [IonItem, IonLabel, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.Eager,
  template: `
    <ion-item button detail="false" [disabled]="disabled()">
      <ion-label>{{ label() | translate }} <ng-content /></ion-label>
      <span slot="end">{{ action() | translate }}</span>
    </ion-item>
  `,
  styles: `
    :host {
      display: contents;
    }

    span {
      color: var(--ion-color-primary);
      font-weight: 600;
    }
  `,
})
export class PreferenceRow {
  readonly label = input.required<string>();
  readonly action = input.required<string>();
  readonly disabled = input(false);
}
