import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { WorkOrderExecution } from './execution';

/** What failed, how, why, and what was done about it. */
@Component({
  selector: 'wo-failure-analysis',
  imports: [],
  changeDetection: ChangeDetectionStrategy.Eager,
  template: '',
})
export class WorkOrderFailureAnalysis {
  protected readonly execution = inject(WorkOrderExecution);
}
