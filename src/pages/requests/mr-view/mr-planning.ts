import { Component, inject, input } from '@angular/core';
import { DateField } from '../../../components/date-field/date-field';
import { PickerRow } from '../../../components/picker-row/picker-row';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { sameValue } from '../../../providers/same-value';
import { RIGHTS } from '../../../providers/records/site-config';
import type { MaintenanceRequest } from '../request';
import { RequestValidation } from './request-validation';

/** Where the validator settles who sees to the new work order, and when. */
@Component({
  selector: 'mr-planning',
  imports: [SCREEN_PARTS, DateField, PickerRow],
  templateUrl: './mr-planning.html',
  styles: ':host { display: block; scroll-margin-top: 12px; }',
})
export class RequestPlanning {
  protected readonly validation = inject(RequestValidation);
  private readonly navigation = inject(Navigation);
  protected readonly ur_49 = inject(AuthProvider).getUserRight(RIGHTS.work_permits);

  readonly mr = input.required<MaintenanceRequest>();

  protected get speciality() {
    const { specialities, plan } = this.validation;
    return specialities.find(({ id }) => sameValue(id, plan.value.mr_speciality_id));
  }

  createWP(): void {
    void this.navigation.openModal('ModalSearchWpPage', { wo_id: this.mr().wo_id });
  }

  openWO(): void {
    const id = this.mr().wo_id;
    if (id) void this.navigation.push('WoExecutePage', { id });
  }
}
