import { Component, input } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { TranslatePipe } from '@ngx-translate/core';

/** A formatted text of the server under its label, for an `ion-list`; nothing where there is no text. */
@Component({
  selector: 'html-row',
  imports: [IonItem, IonLabel, TranslatePipe],
  template: `
    @if (html(); as html) {
      <ion-item>
        <ion-label>
          <p>{{ label() | translate }}</p>
          <div class="html" [class.typed]="!hasMarkup(html)" [innerHTML]="html"></div>
        </ion-label>
      </ion-item>
    }
  `,
  styles: '.typed { white-space: pre-line; }',
})
export class HtmlRow {
  readonly label = input.required<string>();
  readonly html = input.required<string | null | undefined>();

  /** Without any, its lines are those that somebody has typed. */
  protected readonly hasMarkup = hasMarkup;
}

export function hasMarkup(html: string): boolean {
  return /<\w/.test(html);
}
