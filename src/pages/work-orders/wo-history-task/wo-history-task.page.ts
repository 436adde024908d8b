import { Component, inject } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { API, Data, EamServer } from '../../../providers/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import { TASK_RESULTS } from '../task-result';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    WoHistoryTaskPage: Opening<{ wo_task_id: number }>;
  }
}

interface HistoryTaskResult {
  asset_code: string;
  asset_name: string;
  task_name: string;
  task_result_code: number | string;
  wo_task_remark: string;
  wo_task_result_time: string;
  wo_task_result_updater: string;
  /** "" for a task that takes no reading. */
  parameter_code: string;
  parameter_name: string;
  parameter_unit: string;
  parameter_reading_value: number | string;
  parameter_reading_cumul: number | string;
  parameter_reading_saved_by: string;
  parameter_reading_saved_time: string;
}

/** What came of one task of a closed work order. */
@Component({
  selector: 'page-wo-history-task',
  imports: [SCREEN_PARTS],
  templateUrl: './wo-history-task.page.html',
})
export class WoHistoryTaskPage {
  private readonly server = inject(EamServer);
  private readonly navigation = inject(Navigation);
  private readonly loading = new Action();

  item?: HistoryTaskResult;

  constructor() {
    const { wo_task_id } = pageParams<'WoHistoryTaskPage'>();
    if (wo_task_id != null) void this.loadTask(wo_task_id);
  }

  protected get result(): string {
    const code = String(this.item?.task_result_code ?? '');
    return code && (TASK_RESULTS[Number(code)]?.key ?? '');
  }

  openAsset({ asset_code: code, asset_name: name }: HistoryTaskResult): void {
    void this.navigation.push('AssetRegisterPage', { code, name });
  }

  openParameter({ parameter_code }: HistoryTaskResult): void {
    void this.navigation.push('AssetParameterPage', { parameter_code });
  }

  private async loadTask(wo_task_id: number): Promise<void> {
    await this.loading.run(async () => {
      // The server finds the task by its own id, whatever stands for the work order.
      const path = `${API}/maintenance/history/111/tasks/${wo_task_id}`;
      this.item = (await this.server.get<Data<{ item: HistoryTaskResult }>>(path)).data.item;
    }, 'LOADING');
  }
}
