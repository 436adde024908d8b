import { Component } from '@angular/core';
import { FailureList } from '../failure/failure-list';
import { FailurePicker } from '../failure/failure-picker';
import type { FailureCodePick, FailureParams } from '../failure/failure-levels';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalFailureModePage: Opening<FailureParams, FailureCodePick>;
  }
}

@Component({
  selector: 'page-modal-failure-mode',
  imports: [FailurePicker],
  template: '<failure-picker [failures]="failures" />',
})
export class ModalFailureModePage {
  readonly failures = new FailureList('failure_modes');
}
