import { Component } from '@angular/core';
import { FailureList } from '../failure-list';
import { FailurePicker } from '../failure-picker';

@Component({
  selector: 'page-modal-failure-cause',
  imports: [FailurePicker],
  template: '<failure-picker [failures]="failures" />',
})
export class ModalFailureCausePage {
  readonly failures = new FailureList('failure_causes');
}
