import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { WorkOrderExecution } from './execution';

/** The fields and tables that the site adds, downtime and losses. */
@Component({
  selector: 'wo-more',
  imports: [],
  changeDetection: ChangeDetectionStrategy.Eager,
  template: '',
})
export class WorkOrderMore {
  protected readonly execution = inject(WorkOrderExecution);
}
