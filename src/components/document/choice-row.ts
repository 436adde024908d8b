import { booleanAttribute, Component, input, model } from '@angular/core';
import { SCREEN_PARTS } from '../screen-parts';
import { sameValue } from '../../providers/same-value';

export interface Choice<Value> {
  value: Value;
  label: string;
}

/** A form's row with a few choices, each one tap away. */
@Component({
  selector: 'choice-row',
  imports: [SCREEN_PARTS],
  template: `
    <ion-item>
      <ion-label>
        <p>{{ label() | translate }}</p>
        <div class="chips">
          @for (choice of choices(); track choice.value) {
            @let isChosen = same(choice.value, value());
            @if (!locked() || isChosen) {
              <button
                type="button"
                [attr.aria-pressed]="isChosen"
                [disabled]="locked()"
                (click)="isChosen || value.set(choice.value)"
              >
                {{ choice.label | translate }}
              </button>
            }
          }
        </div>
      </ion-label>
    </ion-item>
  `,
})
export class ChoiceRow<Value> {
  readonly label = input.required<string>();
  readonly choices = input.required<Choice<Value>[]>();
  readonly value = model.required<Value>();
  readonly locked = input(false, { transform: booleanAttribute });

  protected readonly same = sameValue;
}
