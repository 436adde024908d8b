import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { WorkOrderExecution } from './execution';

/** The signature that allows the work to start. */
@Component({
  selector: 'wo-authorization',
  imports: [],
  changeDetection: ChangeDetectionStrategy.Eager,
  template: '',
})
export class WorkOrderAuthorization {
  protected readonly execution = inject(WorkOrderExecution);
}
