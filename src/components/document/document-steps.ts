import { Component, input } from '@angular/core';
import { SCREEN_PARTS } from '../screen-parts';
import type { DocumentStep } from './document';
import type { DocumentState } from './document-state';

/** What takes the document further, or stops it, beside the validation. It waits until the header is saved. */
@Component({
  selector: 'document-steps',
  imports: [SCREEN_PARTS],
  template: `
    @let document = of();
    <ion-list class="block">
      @for (step of steps(); track step.label) {
        <ion-item button [detail]="false" [disabled]="document.changed || document.busy" (click)="step.run()">
          <ion-icon slot="start" [name]="step.icon" [color]="step.color ?? 'primary'" aria-hidden="true" />
          <ion-label [color]="step.color">{{ step.label | translate }}</ion-label>
        </ion-item>
      }
    </ion-list>
  `,
})
export class DocumentSteps<Header extends object, Line extends object> {
  readonly of = input.required<DocumentState<Header, Line>>();
  readonly steps = input.required<DocumentStep[]>();
}
