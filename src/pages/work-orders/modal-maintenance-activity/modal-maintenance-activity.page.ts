import { Component } from '@angular/core';
import { FailureList } from '../failure-list';
import { FailurePicker } from '../failure-picker';

@Component({
  selector: 'page-modal-maintenance-activity',
  imports: [FailurePicker],
  template: '<failure-picker [failures]="failures" />',
})
export class ModalMaintenanceActivityPage {
  readonly failures = new FailureList('maintenance_activities');
}
