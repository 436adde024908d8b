import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { TranslatePipe } from '@ngx-translate/core';
import { TimePipe } from '../../../components/time.pipe';
import { PhoneCalls } from '../../../platform/phone-calls';
import { WorkOrderExecution } from './execution';
import { RecordSection } from '../../../components/record-section/record-section';

/** The facts about a work order: where, what kind, when, and whom to call. */
@Component({
  selector: 'wo-information',
  imports: [IonButton, IonIcon, IonItem, IonLabel, TimePipe, TranslatePipe, RecordSection],
  changeDetection: ChangeDetectionStrategy.Eager,
  templateUrl: './wo-information.html',
})
export class WorkOrderInformation {
  protected readonly execution = inject(WorkOrderExecution);
  private readonly phone = inject(PhoneCalls);

  callRequester(number: string): void {
    if (number?.trim()) this.phone.call(number);
  }
}
