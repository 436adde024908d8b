import { Component, inject, input } from '@angular/core';
import { SCREEN_PARTS } from './screen-parts';
import { PhoneCalls } from '../platform/phone-calls';

/** Somebody who has to do with a record, a tap away by phone. */
@Component({
  selector: 'person-row',
  imports: [SCREEN_PARTS],
  template: `
    <ion-item>
      <ion-label>
        <p>{{ label() | translate }}</p>
        {{ code() }} {{ name() }}
      </ion-label>
      @if (phone()?.trim(); as number) {
        <ion-button slot="end" fill="outline" (click)="calls.call(number)">
          <ion-icon slot="start" name="call" aria-hidden="true" />
          {{ number }}
        </ion-button>
      }
    </ion-item>
  `,
  styles: `
    /* With large type the number breaks before the words do. */
    ion-label,
    ion-item::part(container) {
      min-width: min-content;
    }

    ion-button {
      font-size: min(0.875rem, 4.4vw);
    }
  `,
})
export class PersonRow {
  protected readonly calls = inject(PhoneCalls);

  readonly label = input.required<string>();
  readonly code = input<string | null>();
  readonly name = input<string | null>();
  readonly phone = input<string | null>();
}
