import { Component, inject } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { RIGHTS } from '../../../providers/records/site-config';
import { LinkedWorkOrders } from '../linked-work-orders';
import type { PermitLine } from '../work-order';
import { WorkOrderExecution } from './execution';
import { RecordSection } from '../../../components/record-section/record-section';

/** The work orders before and after this one, and its work permits. */
@Component({
  selector: 'wo-linked-records',
  imports: [SCREEN_PARTS, LinkedWorkOrders, RecordSection],
  templateUrl: './wo-linked-records.html',
})
export class WorkOrderLinkedRecords {
  protected readonly execution = inject(WorkOrderExecution);
  private readonly navigation = inject(Navigation);
  protected readonly ur_49 = inject(AuthProvider).getUserRight(RIGHTS.work_permits);

  protected get needsPermit(): boolean {
    return Number(this.execution.wo.asset_authorisation_required) === 3;
  }

  protected get canCreatePermit(): boolean {
    return this.ur_49 === 2 && !this.execution.isFinished;
  }

  newPermit(): void {
    const { wo_id, wo_name } = this.execution.wo;
    void this.navigation.push('WoPermitsCreatePage', { wo_id, wo_name });
  }

  showPermit(permit: PermitLine): void {
    if (this.ur_49 > 0) void this.navigation.push('WoPermitsPage', { ...permit });
  }
}
