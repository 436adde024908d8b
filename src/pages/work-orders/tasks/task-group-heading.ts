import { Component, input, output } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import type { TaskGroup } from '../../../providers/records/work-order-task';
import { isDone } from './task-result';

/** The asset over its tasks: a tap opens or closes them. Buttons may follow it. */
@Component({
  selector: 'task-group-heading',
  host: { '[class.shown]': 'shown()' },
  imports: [IonBadge, IonIcon, TranslatePipe],
  template: `
    <button type="button" class="fold" [attr.aria-expanded]="shown()" (click)="toggled.emit()">
      <ion-icon [name]="shown() ? 'chevron-down' : 'chevron-forward'" color="success" aria-hidden="true" />
      <span>{{ group().asset }}</span>
      @if (isDone(group())) {
        <ion-badge color="success">{{ 'DONE' | translate }}</ion-badge>
      }
    </button>
    <ng-content />
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      border-top: 1px solid var(--ion-border-color);
    }

    :host(.shown) {
      background: var(--ion-color-light);
    }

    span {
      flex: 1;
    }
  `,
})
export class TaskGroupHeading {
  readonly group = input.required<TaskGroup>();
  readonly shown = input.required<boolean>();
  readonly toggled = output();

  protected readonly isDone = isDone;
}
