import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { WorkOrderExecution } from './execution';

/** What was written about the work, and photos, videos and recordings for it. */
@Component({
  selector: 'wo-feedback',
  imports: [],
  changeDetection: ChangeDetectionStrategy.Eager,
  template: '',
})
export class WorkOrderFeedback {
  protected readonly execution = inject(WorkOrderExecution);
}
