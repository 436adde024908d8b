import { Component, effect, inject, viewChild } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { SignaturePad } from '../../../components/signature-pad/signature-pad';
import { Navigation } from '../../../providers/navigation/navigation';
import { GivenVerdict } from '../confirmation/given-verdict';
import { WorkOrderExecution } from './execution';
import { SignatureImage } from './signature-image';
import { Signatures } from './signatures';
import { RecordSection } from '../../../components/record-section/record-section';

/** The signature that finishes the work, its validations and its confirmation. */
@Component({
  selector: 'wo-acceptance',
  imports: [SCREEN_PARTS, GivenVerdict, SignatureImage, SignaturePad, RecordSection],
  templateUrl: './wo-acceptance.html',
  styleUrl: './signing.css',
})
export class WorkOrderAcceptance {
  private readonly navigation = inject(Navigation);
  protected readonly signatures = inject(Signatures);
  protected readonly execution = inject(WorkOrderExecution);
  private readonly pad = viewChild(SignaturePad);

  constructor() {
    effect(() => (this.signatures.acceptancePad = this.pad()));
  }

  get validations() {
    const { wo, config } = this.execution;
    if (!this.execution.isFinished) return [];
    return [
      { id: 1, title: 'WO_P.VALID_1', by: wo.wo_valid1_by, time: wo.wo_valid1_time, remarks: wo.wo_valid1_remarks },
      { id: 2, title: 'WO_P.VALID_2', by: wo.wo_valid2_by, time: wo.wo_valid2_time, remarks: wo.wo_valid2_remarks },
    ].slice(0, config.config_79);
  }

  acceptanceClear(): void {
    this.pad()?.clear();
  }

  async validWo(id: number): Promise<void> {
    // The reading may bring the validation that the user has just made.
    if (!(await this.navigation.mayOpen('WoExecuteValidPage')) || !(await this.execution.isCaughtUp())) return;
    await this.navigation.push('WoExecuteValidPage', { wo: { ...this.execution.wo }, id });
  }
}
