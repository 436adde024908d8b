import { Component, inject, viewChild } from '@angular/core';
import { AttachmentList } from '../../../components/attachments/attachment-list';
import { CaptureBar } from '../../../components/attachments/capture-bar';
import { DateField } from '../../../components/date-field/date-field';
import { ChoiceRow } from '../../../components/document/choice-row';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { PickerRow } from '../../../components/picker-row/picker-row';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { statusOf } from '../../../components/status-badge/statuses';
import { day, ValueRow } from '../../../components/value-rows';
import { Action } from '../../../providers/action';
import type { Attachment } from '../../../providers/records/attachment';
import type { CodeName } from '../../../providers/records/code-name';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Draft } from '../../../providers/draft';
import { Data, EamServer } from '../../../providers/server/eam-server';
import { Direction, pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { sameValue } from '../../../providers/same-value';
import {
  ARCHIVED,
  Calibration,
  CalibrationRecord,
  CALIBRATIONS,
  CANCELLED,
  OPEN_STATUSES,
  RESULTS,
} from '../calibration';
import { CalibrationRecords } from './calibration-records';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    EngCalibrationsCreatePage: Opening<{ id: number }>;
  }
}

/** One calibration: what became of the instrument, its certificate and its measurements. The server alone makes them. */
@Component({
  selector: 'page-eng-calibrations-create',
  imports: [SCREEN_PARTS, AttachmentList, CalibrationRecords, CaptureBar, ChoiceRow, DateField, PickerRow],
  templateUrl: './eng-calibrations-create.page.html',
  styleUrl: './eng-calibrations-create.page.css',
})
export class EngCalibrationsCreatePage {
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly measurements = viewChild(CalibrationRecords);
  private readonly id = pageParams<'EngCalibrationsCreatePage'>().id;
  private readonly path = `${CALIBRATIONS}/${this.id}`;

  readonly record = new LoadedRecord(async () => {
    type Reply = Data<{ item: Calibration; details: CalibrationRecord[]; attachments: Attachment[] }>;
    const { item, details, attachments } = (await this.server.get<Reply>(this.path)).data;
    return { item: new Draft(item), details, attachments };
  });
  readonly saving = new Action();

  protected readonly statuses = OPEN_STATUSES;
  protected readonly results = RESULTS;

  constructor() {
    void this.record.load();
  }

  get title(): string {
    return `${this.dialogCtrl.text('CALIBRATION_P.CALIBRATION_ID')} ${this.id}`;
  }

  isClosed({ calibration_status }: Calibration): boolean {
    return Number(calibration_status) >= ARCHIVED;
  }

  /** What nobody can change: all of it once the calibration is closed. */
  rows(item: Calibration): ValueRow[] {
    const fixed: ValueRow[] = [
      ['ASSET', item.asset_code, item.asset_name],
      ['CALIBRATION_P.INSTRUMENT_NUMBER', item.calibration_instrument_number],
    ];
    if (!this.isClosed(item)) return fixed;
    const result = RESULTS.find(({ value }) => sameValue(value, item.calibration_result));
    return [
      ...fixed,
      ['CALIBRATION_P.PLANNED_DATE', day(item.calibration_planned_date)],
      ['CALIBRATION_P.SENT_DATE', day(item.calibration_sent_date)],
      ['CALIBRATION_P.RETURNED_DATE', day(item.calibration_returned_date)],
      [
        'STATUS',
        `${item.calibration_status}.`,
        this.dialogCtrl.text(statusOf('calibration', item.calibration_status)?.key ?? ''),
      ],
      ['RESULT', result && this.dialogCtrl.text(result.label)],
      ['CALIBRATION_P.CERTIFICATE_DATE', day(item.calibration_certificate_date)],
      ['CALIBRATION_P.CERTIFICATE_NUMBER', item.calibration_certificate_number],
      ['CALIBRATION_P.COMPANY', item.supplier_code, item.supplier_name],
      ['REMARKS', item.calibration_remarks],
    ];
  }

  setSupplier(item: Calibration, { id, code, name }: CodeName): void {
    Object.assign(item, { calibration_supplier_id: id, supplier_code: code, supplier_name: name });
  }

  /** With nothing to save the button adds a measurement. */
  async saveItem(item: Draft<Calibration>): Promise<void> {
    if (!item.changed) return this.measurements()?.addDetails();
    await this.update(item);
  }

  async decline(item: Draft<Calibration>): Promise<void> {
    await this.update(item, { calibration_status: CANCELLED });
  }

  /** What wasn't saved doesn't go into the archive. */
  async archive(item: Draft<Calibration>): Promise<void> {
    await this.saving.run(async () => {
      if (!(await this.confirm('CALIBRATION_P.SURE_ARCHIVE'))) return;
      await this.server.delete(this.path);
      const closed = { ...item.value, calibration_status: ARCHIVED };
      if (item.changed) item.value = closed;
      else item.load(closed);
    });
  }

  canLeave(direction: Direction): boolean | Promise<boolean> {
    return this.dialogCtrl.mayLeave(direction, this.record.value?.item.changed ?? false);
  }

  /** A new status is a step of its own, which the user has to confirm. */
  private async update(item: Draft<Calibration>, step?: Partial<Calibration>): Promise<void> {
    await this.saving.run(async () => {
      if (step && !(await this.confirm('CALIBRATION_P.SURE_CANCEL'))) return;
      const saved = item.saving();
      await this.server.put(this.path, { ...item.value, ...step });
      saved(step);
      void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
    });
  }

  private confirm(question: string): Promise<boolean> {
    return this.dialogCtrl.stdConfirm('CONFIRM', question, 'OK', 'CANCEL');
  }
}
