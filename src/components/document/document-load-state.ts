import { Component, input } from '@angular/core';
import { SCREEN_PARTS } from '../screen-parts';

/** What stands in place of a record that isn't there yet, or can't be loaded. */
@Component({
  selector: 'document-load-state',
  imports: [SCREEN_PARTS],
  template: `
    @let record = of();
    <div class="notice">
      @if (record.busy) {
        <ion-spinner />
      } @else {
        <p>{{ record.failure | translate }}</p>
        <ion-button fill="outline" size="small" (click)="record.load()">{{ 'RETRY' | translate }}</ion-button>
      }
    </div>
  `,
})
export class DocumentLoadState {
  readonly of = input.required<{ busy: boolean; failure: string; load: () => Promise<void> }>();
}
