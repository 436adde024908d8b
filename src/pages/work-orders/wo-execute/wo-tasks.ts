import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { WorkOrderExecution } from './execution';

/** What is to be done, by asset. */
@Component({
  selector: 'wo-tasks',
  imports: [],
  changeDetection: ChangeDetectionStrategy.Eager,
  template: '',
})
export class WorkOrderTasks {
  protected readonly execution = inject(WorkOrderExecution);
}
