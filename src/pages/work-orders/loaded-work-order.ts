import { inject } from '@angular/core';
import { Change, LoadedRecord } from '../../components/load-state/loaded-record';
import { TaskProvider } from '../../providers/offline/task-provider';
import { WORK_ORDERS } from '../../providers/records/work-order-paths';
import { EamServer } from '../../providers/server/eam-server';
import type { WorkOrderBundle } from './work-order';

/**
 * A work order's `LoadedRecord`. It is read and changed behind what waits for the server, which has to know that first.
 * Whoever has it on the screen already puts in the `value` what shows of it.
 */
export class LoadedWorkOrder<Shown extends object = WorkOrderBundle> extends LoadedRecord<Shown> {
  private readonly taskCtrl = inject(TaskProvider);

  constructor(
    private readonly wo_id: number,
    shown?: (value: Shown) => void,
  ) {
    const taskCtrl = inject(TaskProvider);
    const server = inject(EamServer);
    super(() => taskCtrl.inOrder(wo_id, () => server.get<Shown>(`${WORK_ORDERS}/${wo_id}`)), undefined, shown);
  }

  override change<Answer = true>(change: Change<Shown, Answer>): Promise<boolean> {
    const check = this.taskCtrl.countOnEntries(this.wo_id);
    const send = (answer: Answer) =>
      this.taskCtrl.inOrder(this.wo_id, () => {
        check();
        return change.send(answer);
      });
    return super.change({ ...change, send });
  }
}
