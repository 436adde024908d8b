import { Component, input } from '@angular/core';
import { SCREEN_PARTS } from '../screen-parts';
import type { DocumentState } from './document-state';

/** The header of a document's screen: "Receipt 7001", and the printer. */
@Component({
  selector: 'document-header',
  imports: [SCREEN_PARTS],
  template: `
    @let document = of();
    <page-header [heading]="document.isNew ? newLabel() || label() : (label() | translate) + ' ' + document.id">
      @if (document.settings.printed && document.loaded && !document.isNew) {
        <ion-button [disabled]="document.busy" [attr.aria-label]="'PRINT' | translate" (click)="document.print()">
          <ion-icon slot="icon-only" name="print" aria-hidden="true" />
        </ion-button>
      }
    </page-header>
  `,
  styles: ':host { display: contents; }',
})
export class DocumentHeader<Header extends object, Line extends object> {
  readonly of = input.required<DocumentState<Header, Line>>();
  readonly label = input.required<string>();
  readonly newLabel = input('');
}
