import { Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import type { WoTask } from '../../../providers/records/work-order-task';
import { scanIcon } from './task-result';

/** What a row says of a task: the check before it, its reading, its name, and what the list adds. */
@Component({
  selector: 'task-label',
  imports: [IonIcon],
  template: `
    @if (scanIcon(task()); as icon) {
      <ion-icon [name]="icon" aria-hidden="true" />
    }
    @if (task().parameter_code || +task().parameter_id) {
      <ion-icon name="speedometer" aria-hidden="true" />
    }
    <span>
      @if ((task().reading ?? null) !== null) {
        <b [class.alarm]="task().in_alarm">[{{ task().reading }} {{ task().parameter_unit }}]</b>
      }
      {{ task().task_name }}
      <ng-content />
    </span>
  `,
  styles: `
    :host {
      display: flex;
      flex: 1;
      align-items: center;
      gap: 10px;
      padding-block: 8px;
      overflow-wrap: anywhere;
    }

    .alarm {
      color: var(--ion-color-danger);
    }

    ion-icon {
      flex: none;
      font-size: 22px;
      color: var(--ion-color-medium);
    }
  `,
})
export class TaskLabel {
  readonly task = input.required<WoTask>();

  protected readonly scanIcon = scanIcon;
}
