import { booleanAttribute, Component, input, output } from '@angular/core';
import { SCREEN_PARTS } from './screen-parts';

/** A value that is a record of its own, a tap away; nothing where there is none. */
@Component({
  selector: 'link-row',
  imports: [SCREEN_PARTS],
  template: `
    @if (value()?.trim(); as value) {
      <ion-item [button]="!locked()" (click)="locked() || opened.emit()">
        <ion-label>{{ label() | translate }}</ion-label>
        <span slot="end" class="value">{{ value }}</span>
      </ion-item>
    }
  `,
})
export class LinkRow {
  readonly label = input.required<string>();
  readonly value = input.required<string | null | undefined>();
  /** There is nothing to open, or the user may not. */
  readonly locked = input(false, { transform: booleanAttribute });
  readonly opened = output();
}
