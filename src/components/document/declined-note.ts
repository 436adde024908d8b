import { Component, input } from '@angular/core';
import { SCREEN_PARTS } from '../screen-parts';

/** Who declined a document, when, and why: as far as it is known. */
@Component({
  selector: 'declined-note',
  imports: [SCREEN_PARTS],
  template: `
    <ion-list class="block">
      <ion-item>
        <ion-label>
          <p>
            {{ (by() ? 'DECLINED_BY' : 'DECLINED') | translate }} {{ by() }}
            @if (time() | time; as time) {
              – {{ time }}
            }
          </p>
          {{ reason() }}
        </ion-label>
      </ion-item>
    </ion-list>
  `,
})
export class DeclinedNote {
  readonly by = input<string | null>();
  readonly time = input<string | null>();
  readonly reason = input.required<string | null | undefined>();
}
