import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { WorkOrderExecution } from './execution';

/** Starts a request or a work order that follows this one. */
@Component({
  selector: 'wo-follow-ups',
  imports: [],
  changeDetection: ChangeDetectionStrategy.Eager,
  template: '',
})
export class WorkOrderFollowUps {
  protected readonly execution = inject(WorkOrderExecution);
}
