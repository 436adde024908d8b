import { Component, effect, input, viewChild } from '@angular/core';
import { SCREEN_PARTS } from '../screen-parts';
import { SignaturePad } from '../signature-pad/signature-pad';
import type { DocumentState } from './document-state';

/** Where the validation is signed, and afterwards the signature. */
@Component({
  selector: 'document-signature',
  imports: [SCREEN_PARTS, SignaturePad],
  template: `
    @let document = of();
    @if (document.signatureMode && !document.isNew && (document.data_URI || document.isOpen)) {
      <ion-list class="block">
        <ion-list-header>{{ 'SIGNATURE' | translate }}</ion-list-header>
        @if (document.data_URI) {
          <img [src]="document.data_URI" alt="" />
        } @else {
          <signature-pad [expandable]="document.mayValidate === 1" [locked]="!document.mayValidate" />
          @if (document.mayValidate === 1) {
            <ion-button expand="block" fill="clear" (click)="pad()?.clear()">{{ 'CLEAR' | translate }}</ion-button>
          }
        }
      </ion-list>
    }
  `,
  styles: `
    img {
      display: block;
      max-width: 100%;
      height: 126px;
      margin-inline: 14px;
      object-fit: contain;
    }
  `,
})
export class DocumentSignature<Header extends object, Line extends object> {
  readonly of = input.required<DocumentState<Header, Line>>();
  protected readonly pad = viewChild(SignaturePad);

  constructor() {
    effect(() => {
      const [document, pad] = [this.of(), this.pad()];
      document.pad = pad;
      // The screen had no document to show in the meantime.
      if (pad && document.drawn) void pad.show(document.drawn);
    });
  }
}
