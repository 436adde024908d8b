import { Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { TaskProvider } from '../../../providers/offline/task-provider';

/** Shows that offline work waits, and sends it. Stays above the tab bar, however many tiles there are. */
@Component({
  selector: 'sync-tile',
  imports: [IonIcon, TranslatePipe],
  template: `
    @if (taskCtrl.sync_new_wo.length + taskCtrl.nbToSync() > 0) {
      <button type="button" [disabled]="taskCtrl.is_syncing" (click)="taskCtrl.sync()">
        <ion-icon name="sync" aria-hidden="true" [class.turning]="taskCtrl.is_syncing" />
        {{ 'CLICK_SYNC' | translate }}
      </button>
    }
  `,
  styles: `
    :host {
      position: sticky;
      bottom: 0;
      display: block;
      max-width: 900px;
      margin: auto;
      padding: 0 var(--gap) var(--gap);
    }

    button {
      display: flex;
      align-items: center;
      justify-content: center;
      gap: 12px;
      width: 100%;
      min-height: 56px;
      padding: 8px 16px;
      border-radius: var(--radius);
      background: var(--ion-color-warning);
      color: var(--ion-color-warning-contrast);
      font: inherit;
      font-weight: 600;
      box-shadow: 0 4px 16px rgb(0 0 0 / 25%);
    }

    ion-icon {
      flex: none;
      font-size: 26px;
    }

    .turning {
      animation: turn 1.2s linear infinite;
    }

    @keyframes turn {
      to {
        transform: rotate(360deg);
      }
    }
  `,
})
export class SyncTile {
  protected readonly taskCtrl = inject(TaskProvider);
}
