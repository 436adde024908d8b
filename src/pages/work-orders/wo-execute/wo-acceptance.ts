import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { WorkOrderExecution } from './execution';

/** The signature that finishes the work, its validations and its confirmation. */
@Component({
  selector: 'wo-acceptance',
  imports: [],
  changeDetection: ChangeDetectionStrategy.Eager,
  template: '',
})
export class WorkOrderAcceptance {
  protected readonly execution = inject(WorkOrderExecution);
}
