import { inject } from '@angular/core';
import { Action } from '../../../providers/action';
import { DialogProvider } from '../../../providers/dialog-provider';
import { EamServer } from '../../../providers/server/eam-server';
import { TaskProvider } from '../../../providers/offline/task-provider';
import { WORK_ORDERS_API } from '../../../providers/records/work-order-paths';
import { Navigation } from '../../../providers/navigation/navigation';

/** Confirms several finished work orders with one answer. */
export class BatchConfirmation {
  private readonly server = inject(EamServer);
  private readonly taskCtrl = inject(TaskProvider);
  private readonly navigation = inject(Navigation);
  private readonly dialogCtrl = inject(DialogProvider);

  readonly confirming = new Action();
  /** A tap on a row ticks it. */
  is_selecting = false;
  /** The ids of the ticked rows. */
  readonly wo_to_confirm = new Set<number>();

  switchConfirm(): void {
    this.is_selecting = !this.is_selecting;
    this.wo_to_confirm.clear();
  }

  toggle(id: number): void {
    if (!this.wo_to_confirm.delete(id)) this.wo_to_confirm.add(id);
  }

  /** Each work order succeeds or fails alone; what fails stays ticked. */
  async openConfirm(confirmed: (id: number) => void): Promise<void> {
    const answer = await this.navigation.openModal('ModalWoConfirm2Page');
    if (!answer) return;
    await this.confirming.run(() =>
      Promise.all(
        [...this.wo_to_confirm].map(async (id) => {
          try {
            const body = { field: 'wo_confirmation', ...answer };
            await this.taskCtrl.inOrder(id, () => this.server.patch(`${WORK_ORDERS_API}/${id}`, body));
            this.wo_to_confirm.delete(id);
            confirmed(id);
          } catch (failure) {
            this.dialogCtrl.handle_error(failure);
          }
        }),
      ),
    );
  }
}
