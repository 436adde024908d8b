import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { WorkOrderExecution } from './execution';

/** Who works on it, and for how long. */
@Component({
  selector: 'wo-employees',
  imports: [],
  changeDetection: ChangeDetectionStrategy.Eager,
  template: '',
})
export class WorkOrderEmployees {
  protected readonly execution = inject(WorkOrderExecution);
}
