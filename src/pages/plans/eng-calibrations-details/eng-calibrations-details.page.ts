import { Component, inject, viewChild } from '@angular/core';
import { TextRow } from '../../../components/form/text-row';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { DialogProvider } from '../../../providers/dialog-provider';
import type { Draft } from '../../../providers/draft';
import { Navigation } from '../../../providers/navigation/navigation';
import { Direction, pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import type { CalibrationRecord } from '../calibration';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    /** What is entered stands in the draft, which the opener stores: it is told whether to. */
    EngCalibrationsDetailsPage: Opening<{ detail: Draft<CalibrationRecord> }, true>;
  }
}

const GROUPS = [
  [
    { label: 'CALIBRATION_P.VALUE_APPLIED', value: 'record_value_applied' },
    { label: 'CALIBRATION_P.VALUE_READ', value: 'record_value_read' },
  ],
  [
    { label: 'CALIBRATION_P.RANGE_MIN', value: 'record_range_min' },
    { label: 'CALIBRATION_P.RANGE_MAX', value: 'record_range_max' },
  ],
] as const;

/** One measurement of a calibration: what was applied, what was read, and the range that it should lie in. */
@Component({
  selector: 'page-eng-calibrations-details',
  imports: [SCREEN_PARTS],
  templateUrl: './eng-calibrations-details.page.html',
})
export class EngCalibrationsDetailsPage {
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);

  private readonly first = viewChild.required(TextRow);

  private readonly saving = new Action();
  protected readonly groups = GROUPS;
  readonly detail = pageParams<'EngCalibrationsDetailsPage'>().detail;

  /** Whoever measures enters one value after another. */
  ionViewDidEnter(): void {
    if (this.detail.value.record_id === null) void this.first().setFocus();
  }

  saveRecord(): void {
    void this.saving.run(() => this.navigation.closePage<'EngCalibrationsDetailsPage'>(this, true));
  }

  canLeave(direction: Direction): boolean | Promise<boolean> {
    return this.dialogCtrl.mayLeave(direction, this.detail.changed);
  }
}
