import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TimePipe } from '../../../components/time.pipe';
import type { SignatureRecord } from '../work-order';

/** A signature that was given, by whom and when. */
@Component({
  selector: 'signature-image',
  imports: [TimePipe, TranslatePipe],
  template: `
    @let given = signature();
    <img [src]="given.base64" alt="" />
    <p>{{ 'SAVED_BY' | translate }} {{ given.uploader }} - {{ given.time | time }}</p>
  `,
  styles: `
    :host {
      display: block;
      padding: 0 14px 12px;
    }

    img {
      display: block;
      max-width: 100%;
      height: 126px;
      object-fit: contain;
    }

    p {
      margin: 0;
      color: var(--ion-color-medium);
      font-size: 0.875rem;
    }
  `,
})
export class SignatureImage {
  readonly signature = input.required<SignatureRecord>();
}
