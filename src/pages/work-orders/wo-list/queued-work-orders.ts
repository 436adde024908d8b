import { Component, inject } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import type { Queued } from '../../../providers/offline/entries';
import type { NewWorkOrder } from '../../../providers/offline/new-work-order';
import { TaskProvider } from '../../../providers/offline/task-provider';

/** The work orders that were created without network and wait for the server, to work on meanwhile. */
@Component({
  selector: 'queued-work-orders',
  imports: [SCREEN_PARTS, IonBadge],
  template: `
    @if (taskCtrl.sync_new_wo.length) {
      <ion-list>
        @for (wo of taskCtrl.sync_new_wo; track wo) {
          <ion-item button [detail]="false" (click)="openNSWorkOrder(wo)">
            <ion-label>
              <h2>{{ wo.wo_name }}</h2>
              <p>{{ wo.asset_code }} {{ wo.wo_asset_name }}</p>
              @if (wo.queued.refusal) {
                <p class="refusal">{{ wo.queued.refusal }}</p>
              }
            </ion-label>
            <ion-badge slot="end" color="warning">
              <ion-icon name="warning" aria-hidden="true" />
              {{ 'NOT_SYNCED' | translate }}
            </ion-badge>
          </ion-item>
        }
      </ion-list>
    }
  `,
  styles: `
    ion-list {
      padding: 0;
    }

    h2 {
      font-weight: 600;
    }

    .refusal {
      color: var(--ion-color-danger);
    }

    ion-icon {
      vertical-align: -2px;
    }
  `,
})
export class QueuedWorkOrders {
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  protected readonly taskCtrl = inject(TaskProvider);

  /** The screen changes the very entry, so it must not be on its way to the server. */
  async openNSWorkOrder(wo: Queued<NewWorkOrder>): Promise<void> {
    if (await this.taskCtrl.canOpen(wo)) void this.navigation.push('WoCreatePage', wo);
    else void this.dialogCtrl.presentToast('SYNCING');
  }
}
