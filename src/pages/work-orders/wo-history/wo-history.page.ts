import { Component } from '@angular/core';
import type { Either, Opening } from '../../../providers/navigation/pages';
import { ClosedWorkOrder } from '../closed-work-order';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    WoHistoryPage: Opening<Either<{ id: number; name?: string }, { wo_id: number; wo_name?: string }>>;
  }
}

/** A work order of the history. */
@Component({
  selector: 'page-wo-history',
  imports: [ClosedWorkOrder],
  template: '<closed-work-order />',
})
export class WoHistoryPage {}
