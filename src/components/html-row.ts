import { Component, input } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { TranslatePipe } from '@ngx-translate/core';
import { HtmlText } from './html-text';

/** A formatted text of the server under its label, for an `ion-list`; nothing where there is no text. */
@Component({
  selector: 'html-row',
  imports: [HtmlText, IonItem, IonLabel, TranslatePipe],
  template: `
    @if (html(); as html) {
      <ion-item>
        <ion-label>
          <p>{{ label() | translate }}</p>
          <div [htmlText]="html"></div>
        </ion-label>
      </ion-item>
    }
  `,
})
export class HtmlRow {
  readonly label = input.required<string>();
  readonly html = input.required<string | null | undefined>();
}
