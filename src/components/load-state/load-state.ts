import { Component, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '@ngx-translate/core';
import type { LoadedRecord } from './loaded-record';

/** Stands in a record's place until it is there: a spinner, or why it isn't and a way to ask again. */
@Component({
  selector: 'load-state',
  imports: [IonButton, IonIcon, IonSpinner, TranslatePipe],
  template: `
    @let record = of();
    <div class="notice">
      @if (record.busy) {
        <ion-spinner [attr.aria-label]="'LOADING' | translate" />
      } @else if (record.failure) {
        <ion-icon
          aria-hidden="true"
          [name]="record.failure === 'NO_NETWORK' ? 'cloud-offline-outline' : 'alert-circle'"
        />
      }
      @if (record.failure) {
        <p role="status">{{ record.failure | translate }}</p>
        <ion-button fill="outline" size="small" (click)="record.load()">{{ 'RETRY' | translate }}</ion-button>
      }
    </div>
  `,
})
export class LoadState {
  readonly of = input.required<Pick<LoadedRecord<unknown>, 'busy' | 'failure' | 'load'>>();
}
