import { Component, inject } from '@angular/core';
import { LinkRow } from '../../../components/link-row';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import type { ValueRow } from '../../../components/value-rows';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { API, Data, EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import { TASK_RESULTS } from '../../../providers/records/work-order-task';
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
  /** "" for a task that takes no reading; one without a reading yet has no figures. */
  parameter_code: string;
  parameter_name: string;
  parameter_unit: string;
  parameter_reading_value: number | string | null;
  parameter_reading_cumul: number | string | null;
  parameter_reading_saved_by: string;
  parameter_reading_saved_time: string;
}

/** What came of one task of a closed work order. */
@Component({
  selector: 'page-wo-history-task',
  imports: [SCREEN_PARTS, LinkRow],
  templateUrl: './wo-history-task.page.html',
})
export class WoHistoryTaskPage {
  private readonly server = inject(EamServer);
  private readonly auth = inject(AuthProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly wo_task_id = pageParams<'WoHistoryTaskPage'>().wo_task_id;

  readonly record = new LoadedRecord(async () => {
    // The server finds the task by its own id, whatever stands for the work order.
    const path = `${API}/maintenance/history/111/tasks/${this.wo_task_id}`;
    return (await this.server.get<Data<{ item: HistoryTaskResult }>>(path)).data.item;
  });

  constructor() {
    void this.record.load();
  }

  protected result({ task_result_code }: HistoryTaskResult): string {
    const key = TASK_RESULTS[Number(task_result_code)]?.key;
    return key ? `${task_result_code}. ${this.dialogCtrl.text(key)}` : String(task_result_code ?? '');
  }

  protected taskRows(item: HistoryTaskResult): ValueRow[] {
    return [
      ['TASKS', item.task_name],
      ['RESULT', this.result(item)],
      ['REMARKS', item.wo_task_remark],
      ['DATE_TIME', this.auth.convertTime(item.wo_task_result_time)],
      ['UPDATER', item.wo_task_result_updater],
    ];
  }

  protected readingRows(item: HistoryTaskResult): ValueRow[] {
    const { parameter_reading_value: value, parameter_reading_cumul: cumul, parameter_unit: unit } = item;
    const isRead = (figure: number | string | null) => figure !== null && figure !== '';
    return [
      ...(isRead(value) ? [['VALUE', value, unit] as ValueRow] : []),
      ...(isRead(cumul) ? [['CUMUL', cumul, unit] as ValueRow] : []),
      ['DATE_TIME', this.auth.convertTime(item.parameter_reading_saved_time)],
      ['SAVED_BY', item.parameter_reading_saved_by],
    ];
  }

  openAsset({ asset_code: code, asset_name: name }: HistoryTaskResult): void {
    void this.navigation.push('AssetRegisterPage', { code, name });
  }

  openParameter({ parameter_code }: HistoryTaskResult): void {
    void this.navigation.push('AssetParameterPage', { parameter_code });
  }
}
