import { Component } from '@angular/core';
import { FailureList } from '../failure/failure-list';
import { FailurePicker } from '../failure/failure-picker';
import type { FailureCodePick, FailureParams } from '../failure/failure-levels';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalMaintenanceActivityPage: Opening<FailureParams, FailureCodePick>;
  }
}

@Component({
  selector: 'page-modal-maintenance-activity',
  imports: [FailurePicker],
  template: '<failure-picker [failures]="failures" />',
})
export class ModalMaintenanceActivityPage {
  readonly failures = new FailureList('maintenance_activities');
}
