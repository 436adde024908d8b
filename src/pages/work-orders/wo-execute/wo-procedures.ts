import { Component, inject } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Navigation } from '../../../providers/navigation/navigation';
import { openWorkOrder } from '../open-work-order';
import type { SopOrderLine } from '../work-order';
import { ON_GOING } from '../work-order-status';
import { WorkOrderExecution } from './execution';
import { Procedures } from './procedures';
import { RecordSection } from '../../../components/record-section/record-section';

/** The procedures that the asset asks for around the work. */
@Component({
  selector: 'wo-procedures',
  imports: [SCREEN_PARTS, RecordSection],
  templateUrl: './wo-procedures.html',
  styles: `
    h3 {
      margin: 16px 14px 4px;
      font-size: 0.875rem;
      font-weight: 600;
    }
  `,
})
export class WorkOrderProcedures {
  protected readonly execution = inject(WorkOrderExecution);
  protected readonly procedures = inject(Procedures);
  private readonly navigation = inject(Navigation);

  /** How many of the released ones are complete. */
  protected get summary(): string {
    const { sop_wos } = this.execution;
    return sop_wos.length ? `${sop_wos.filter(isComplete).length} / ${sop_wos.length}` : '';
  }

  /** The work can't start before them. */
  protected get isDue(): boolean {
    const { wo, sop_wos } = this.execution;
    return wo.wo_status < ON_GOING && !!wo.asset_sop_id && !sop_wos.every(isComplete);
  }

  newSop(): void {
    void this.procedures.newSop(0);
  }

  openSOP(code: string): void {
    void this.navigation.push('EngMpPage', { code });
  }

  openSOWo(wo: SopOrderLine): void {
    void openWorkOrder(this.navigation, wo);
  }
}

function isComplete({ rate }: SopOrderLine): boolean {
  return Number(rate) === 100;
}
