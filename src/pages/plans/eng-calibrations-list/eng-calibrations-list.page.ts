import { Component, inject } from '@angular/core';
import { HelpComponent } from '../../../components/help/help.component';
import { serverList } from '../../../components/paged-list/server-list';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { SegmentBar } from '../../../components/segment-bar/segment-bar';
import { STATUSES } from '../../../providers/records/statuses';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import type { Opening } from '../../../providers/navigation/pages';
import { CALIBRATIONS } from '../calibration';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    EngCalibrationsListPage: Opening;
  }
}

interface CalibrationRow {
  id: number;
  label: string;
  status: number | string;
  wo_id: number | null;
  wo_name: string | null;
  time: string;
}

/** The calibrations of the plant's measuring instruments. */
@Component({
  selector: 'page-eng-calibrations-list',
  imports: [SCREEN_PARTS, HelpComponent, SegmentBar],
  templateUrl: './eng-calibrations-list.page.html',
})
export class EngCalibrationsListPage {
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);

  readonly segments = [
    ...Object.entries(STATUSES.calibration).map(([value, { key }]) => ({
      value,
      label: `${value}. ${this.dialogCtrl.text(key)}`,
    })),
    { value: '', label: 'ALL' },
  ];
  segment_model = '';

  readonly items = serverList<CalibrationRow>(CALIBRATIONS, (p, q) => ({
    ...{ p, q, status: this.segment_model, data_type: 'select' },
  }));

  /** A calibration may have changed its status, and with it its place. */
  ionViewWillEnter(): void {
    void this.items.updateList();
  }

  openItem({ id }: CalibrationRow): void {
    void this.navigation.push('EngCalibrationsCreatePage', { id });
  }
}
