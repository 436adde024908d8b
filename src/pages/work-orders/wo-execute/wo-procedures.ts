import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { WorkOrderExecution } from './execution';

/** The procedures that the asset asks for around the work. */
@Component({
  selector: 'wo-procedures',
  imports: [],
  changeDetection: ChangeDetectionStrategy.Eager,
  template: '',
})
export class WorkOrderProcedures {
  protected readonly execution = inject(WorkOrderExecution);
}
