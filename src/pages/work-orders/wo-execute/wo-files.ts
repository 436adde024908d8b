import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { WorkOrderExecution } from './execution';

/** Documents to consult, and the files attached to the work order. */
@Component({
  selector: 'wo-files',
  imports: [],
  changeDetection: ChangeDetectionStrategy.Eager,
  template: '',
})
export class WorkOrderFiles {
  protected readonly execution = inject(WorkOrderExecution);
}
