import { Component, inject } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { PhoneCalls } from '../../../platform/phone-calls';
import { WorkOrderExecution } from './execution';
import { RecordSection } from '../../../components/record-section/record-section';

/** The facts about a work order: where, what kind, when, and whom to call. */
@Component({
  selector: 'wo-information',
  imports: [SCREEN_PARTS, RecordSection],
  templateUrl: './wo-information.html',
})
export class WorkOrderInformation {
  protected readonly execution = inject(WorkOrderExecution);
  private readonly phone = inject(PhoneCalls);

  callRequester(number: string): void {
    if (number?.trim()) this.phone.call(number);
  }
}
