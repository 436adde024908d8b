import { Component, inject, output } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { SyncProgress } from '../../../components/sync-progress/sync-progress';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { TaskProvider } from '../../../providers/offline/task-provider';
import { FINISHED, ON_GOING, ON_HOLD } from '../work-order-status';
import { Closing } from './closing';
import { WorkOrderExecution } from './execution';
import { emptyFields } from './required-fields';
import { Signatures } from './signatures';
import { StatusChange } from './status-change';

/** The foot of the screen: the next step of the work, in reach of the thumb, and what waits for the network. */
@Component({
  selector: 'wo-next-step',
  imports: [SCREEN_PARTS, SyncProgress],
  templateUrl: './wo-next-step.html',
  styleUrl: './wo-next-step.css',
})
export class WorkOrderNextStep {
  private readonly navigation = inject(Navigation);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly signatures = inject(Signatures);
  protected readonly execution = inject(WorkOrderExecution);
  protected readonly statusChange = inject(StatusChange);
  protected readonly closing = inject(Closing);
  protected readonly taskCtrl = inject(TaskProvider);

  readonly started = output();

  get canStart(): boolean {
    return this.execution.mayWork && this.execution.wo.wo_status < ON_GOING;
  }

  get busy(): boolean {
    return this.statusChange.busy || this.signatures.saving.busy;
  }

  /** On hold already, the work can only change its reason to wait. */
  get canHold(): boolean {
    const { wo, config, mayWork } = this.execution;
    return mayWork && (wo.wo_status !== ON_HOLD || config.config_62);
  }

  get canFinish(): boolean {
    const { isOnGoing, mayWork, needsAcceptance } = this.execution;
    return isOnGoing && (mayWork || !needsAcceptance);
  }

  async start(): Promise<void> {
    await this.statusChange.updateWOstatus(ON_GOING);
    if (this.execution.isOnGoing) this.started.emit();
  }

  async finish(): Promise<void> {
    const { freefields, wo, config, needsAcceptance } = this.execution;
    const missing = emptyFields(freefields, wo, config).map((label) => this.dialogCtrl.text(label));
    if (missing.length) await this.dialogCtrl.stdAlert('REQUIRED', missing.join('\n'), 'CLOSE');
    else if (needsAcceptance) await this.signatures.acceptanceSave();
    else await this.statusChange.updateWOstatus(FINISHED);
  }

  syncOffline(): Promise<void> {
    return this.emptying(this.taskCtrl.sync());
  }

  openModalOffline(): Promise<void> {
    return this.emptying(this.navigation.openModal('ModalOfflinePage'));
  }

  /** What the server has taken, or why it hasn't, may look different there. */
  private async emptying(work: Promise<unknown>): Promise<void> {
    await work;
    if (this.execution.isOnTop) await this.execution.display_wo();
  }
}
