import { booleanAttribute, Component, input } from '@angular/core';
import { SCREEN_PARTS } from '../screen-parts';
import type { DocumentState } from './document-state';

/** The next action on a document: save the header, or else add parts and validate. */
@Component({
  selector: 'document-footer',
  imports: [SCREEN_PARTS],
  template: `
    @let document = of();
    @if (document.isOpen) {
      <ion-footer>
        <div class="actions">
          @if (document.isNew) {
            <ion-button [disabled]="!document.isComplete || document.busy" (click)="document.save()">
              {{ saveLabel() | translate }}
            </ion-button>
          } @else if (document.changed) {
            <ion-button color="light" [disabled]="document.busy" (click)="document.reset()">
              {{ 'CANCEL' | translate }}
            </ion-button>
            <ion-button [disabled]="!document.isComplete || document.busy" (click)="document.save()">
              {{ 'SAVE_MODIFICATIONS' | translate }}
            </ion-button>
          } @else {
            @let canValidate = document.mayValidate > 0 && document.canGoOn;
            @if (document.hasOpenLines) {
              <ion-button [fill]="canValidate || hasNext() ? 'outline' : 'solid'" (click)="document.openModalSP()">
                {{ 'ADD_SPARE_PART' | translate }}
              </ion-button>
            }
            @if (canValidate) {
              <ion-button [disabled]="document.busy" (click)="document.validate()">
                {{ 'VALIDATION' | translate }}
              </ion-button>
            }
            <ng-content />
          }
        </div>
      </ion-footer>
    }
  `,
  styles: ':host { display: contents; }',
})
export class DocumentFooter<Header extends object, Line extends object> {
  readonly of = input.required<DocumentState<Header, Line>>();
  readonly saveLabel = input.required<string>();
  /** The buttons put into it hold the next action. */
  readonly hasNext = input(false, { transform: booleanAttribute });
}
