import { inject, Injector, runInInjectionContext } from '@angular/core';
import { Action } from '../../../providers/action';
import { EamServer } from '../../../providers/server/eam-server';
import { WORK_ORDERS_API } from '../../../providers/records/work-order-paths';
import { Navigation } from '../../../providers/navigation/navigation';
import type { WorkOrderListItem } from '../lists/work-order-list-item';
import { LoadedWorkOrder } from '../loaded-work-order';

/** What a row shows. */
interface Shown {
  wo: { wo_status: number };
}

/** Confirms several finished work orders with one answer. */
export class BatchConfirmation {
  private readonly server = inject(EamServer);
  private readonly injector = inject(Injector);
  private readonly navigation = inject(Navigation);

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

  /** Each work order succeeds or fails alone; what fails stays ticked, unless it has changed. */
  async openConfirm(rows: WorkOrderListItem[], read: (id: number, status: number) => void): Promise<void> {
    const answer = await this.navigation.openModal('ModalWoConfirm2Page');
    if (!answer) return;
    await this.confirming.run(() =>
      Promise.all(
        rows.map(async ({ id, status }) => {
          const record = runInInjectionContext(
            this.injector,
            () =>
              new LoadedWorkOrder<Shown>(id, ({ wo }) => {
                const now = Number(wo.wo_status);
                // Whoever had ticked it saw another status.
                if (now !== status) this.wo_to_confirm.delete(id);
                read(id, now);
              }),
          );
          record.value = { wo: { wo_status: status } };
          const body = { field: 'wo_confirmation', ...answer };
          const isDone = await record.change({
            about: ({ wo }) => Number(wo.wo_status),
            send: () => this.server.patch(`${WORK_ORDERS_API}/${id}`, body),
          });
          if (isDone) this.wo_to_confirm.delete(id);
        }),
      ),
    );
  }
}
