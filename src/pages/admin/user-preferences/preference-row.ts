import { Component, input } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';

/** One thing to do: the whole row is its button. What it holds follows the label. */
@Component({
  selector: 'preference-row',
  imports: [SCREEN_PARTS],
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
