import { Component, inject } from '@angular/core';
import { IonProgressBar } from '@ionic/angular/ion-progress-bar';
import { TranslatePipe } from '@ngx-translate/core';
import { TaskProvider } from '../../providers/offline/task-provider';

/** How far the waiting work has been sent; nothing while none is under way. */
@Component({
  selector: 'sync-progress',
  imports: [IonProgressBar, TranslatePipe],
  template: `
    @if (taskCtrl.progress; as progress) {
      <ion-progress-bar [value]="progress.total && progress.done / progress.total" />
      <p aria-live="polite">{{ 'SYNCING' | translate }} {{ progress.done }} / {{ progress.total }}</p>
    }
  `,
  styles: `
    ion-progress-bar {
      height: 6px;
    }

    p {
      margin: 8px 16px;
      color: var(--ion-color-medium);
    }
  `,
})
export class SyncProgress {
  protected readonly taskCtrl = inject(TaskProvider);
}
