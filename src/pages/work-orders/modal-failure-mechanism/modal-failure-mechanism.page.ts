import { Component } from '@angular/core';
import { FailureList } from '../failure/failure-list';
import { FailurePicker } from '../failure/failure-picker';
import type { FailureCodePick, FailureParams } from '../failure/failure-levels';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalFailureMechanismPage: Opening<FailureParams, FailureCodePick>;
  }
}

@Component({
  selector: 'page-modal-failure-mechanism',
  imports: [FailurePicker],
  template: '<failure-picker [failures]="failures" />',
})
export class ModalFailureMechanismPage {
  readonly failures = new FailureList('failure_mechanisms');
}
