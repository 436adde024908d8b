import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { IonListHeader } from '@ionic/angular/ion-list-header';
import { TranslatePipe } from '@ngx-translate/core';
import { DateField } from '../../../components/date-field/date-field';
import { PickerRow } from '../../../components/picker-row/picker-row';
import { AuthProvider } from '../../../providers/auth-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { sameValue } from '../../../providers/same-value';
import type { MaintenanceRequest } from '../request';
import { RequestValidation } from './request-validation';

/** Where the validator settles who sees to the new work order, and when. */
@Component({
  selector: 'mr-planning',
  imports: [DateField, FormsModule, IonIcon, IonItem, IonLabel, IonList, IonListHeader, PickerRow, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.Eager,
  templateUrl: './mr-planning.html',
})
export class RequestPlanning {
  protected readonly validation = inject(RequestValidation);
  private readonly navigation = inject(Navigation);
  protected readonly ur_49 = inject(AuthProvider).getUserRight(49);

  readonly mr = input.required<MaintenanceRequest>();

  protected get speciality() {
    const { specialities, plan } = this.validation;
    return specialities.find(({ id }) => sameValue(id, plan.value.mr_speciality_id));
  }

  createWP(): void {
    void this.navigation.openModal('ModalSearchWpPage', { wo_id: this.mr().wo_id });
  }

  openWO(): void {
    void this.navigation.push('WoExecutePage', { id: this.mr().wo_id });
  }
}
