import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { WorkOrderExecution } from './execution';

/** The planned spare parts, and the way to requisitions and issues. */
@Component({
  selector: 'wo-spare-parts',
  imports: [],
  changeDetection: ChangeDetectionStrategy.Eager,
  template: '',
})
export class WorkOrderSpareParts {
  protected readonly execution = inject(WorkOrderExecution);
}
