import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { WorkOrderExecution } from './execution';

/** The foot of the screen: the next step of the work, in reach of the thumb, and what waits for the network. */
@Component({
  selector: 'wo-next-step',
  imports: [],
  changeDetection: ChangeDetectionStrategy.Eager,
  template: '',
})
export class WorkOrderNextStep {
  protected readonly execution = inject(WorkOrderExecution);
}
