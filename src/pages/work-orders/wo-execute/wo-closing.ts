import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { WorkOrderExecution } from './execution';

/** The ways to end a work order for good. */
@Component({
  selector: 'wo-closing',
  imports: [],
  changeDetection: ChangeDetectionStrategy.Eager,
  template: '',
})
export class WorkOrderClosing {
  protected readonly execution = inject(WorkOrderExecution);
}
