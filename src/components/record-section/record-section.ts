import { Component, input, model } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';

/**
 * A part of a record's screen behind a heading that opens and closes it. The summary says what is inside, so that
 * most parts can stay closed. Buttons with the attribute `actions` stand in the heading.
 */
@Component({
  selector: 'record-section',
  imports: [IonIcon, TranslatePipe],
  template: `
    <header>
      <button type="button" class="fold" [attr.aria-expanded]="open()" (click)="open.set(!open())">
        <ion-icon [name]="open() ? 'chevron-down' : 'chevron-forward'" aria-hidden="true" />
        <span>{{ heading() | translate }}</span>
        @if (summary()) {
          <small>{{ summary() }}</small>
        }
      </button>
      <ng-content select="[actions]" />
    </header>
    @if (open()) {
      <ng-content />
    }
  `,
  styleUrl: './record-section.css',
})
export class RecordSection {
  readonly heading = input.required<string>();
  readonly summary = input<string | number>('');
  readonly open = model(false);
}
