import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { WorkOrderExecution } from './execution';

/** The work orders before and after this one, and its work permits. */
@Component({
  selector: 'wo-linked-records',
  imports: [],
  changeDetection: ChangeDetectionStrategy.Eager,
  template: '',
})
export class WorkOrderLinkedRecords {
  protected readonly execution = inject(WorkOrderExecution);
}
