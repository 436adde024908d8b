import { Component, inject } from '@angular/core';
import { RecordFiles } from '../../../components/attachments/record-files';
import { DateField } from '../../../components/date-field/date-field';
import { ChoiceRow } from '../../../components/document/choice-row';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { PickerRow } from '../../../components/picker-row/picker-row';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { statusOf } from '../../../providers/records/statuses';
import { SwipeRow } from '../../../components/swipe-row/swipe-row';
import { day, ValueRow } from '../../../components/value-rows';
import { Action } from '../../../providers/action';
import type { CodeName } from '../../../providers/records/code-name';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Draft } from '../../../providers/draft';
import { Data, EamServer } from '../../../providers/server/eam-server';
import { Direction, pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { ChangedMeanwhile } from '../../../providers/server/request-failure';
import { sameValue } from '../../../providers/same-value';
import {
  Calibration,
  CalibrationBundle,
  CALIBRATIONS,
  CANCELLED,
  isClosed,
  OPEN_STATUSES,
  RESULTS,
} from '../calibration';
import { Measurements } from './measurements';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    EngCalibrationsCreatePage: Opening<{ id: number }>;
  }
}

/** So long after a save a tap on the same place is still meant for it. */
const SECOND_TAP = 500;

/** One calibration: what became of the instrument, its certificate and its measurements. The server alone makes them. */
@Component({
  selector: 'page-eng-calibrations-create',
  imports: [SCREEN_PARTS, ChoiceRow, DateField, PickerRow, RecordFiles, SwipeRow],
  templateUrl: './eng-calibrations-create.page.html',
  styleUrl: './eng-calibrations-create.page.css',
})
export class EngCalibrationsCreatePage {
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);
  protected readonly id = pageParams<'EngCalibrationsCreatePage'>().id;
  private readonly path = `${CALIBRATIONS}/${this.id}`;

  readonly form = new Draft({} as Calibration);
  readonly record = new LoadedRecord(
    () => this.read(),
    () => `calibration ${this.id}`,
    // Nobody can save anything of a closed one.
    ({ item }) => (isClosed(item) ? this.form.load({ ...item }) : this.form.follow(item)),
  );
  readonly measurements = new Measurements(this.record, `${this.path}/records`);
  readonly saving = new Action();

  protected get isBusy(): boolean {
    return this.saving.busy || this.record.isChanging || this.measurements.isBusy;
  }

  protected readonly isClosed = isClosed;
  protected readonly statuses = OPEN_STATUSES;
  protected readonly results = RESULTS;

  constructor() {
    void this.record.load();
  }

  get title(): string {
    return `${this.dialogCtrl.text('CALIBRATION_P.CALIBRATION_ID')} ${this.id}`;
  }

  /** What nobody can change. */
  protected fixedRows(item: Calibration): ValueRow[] {
    return [
      ['ASSET', item.asset_code, item.asset_name],
      ['CALIBRATION_P.INSTRUMENT_NUMBER', item.calibration_instrument_number],
    ];
  }

  protected allRows(item: Calibration): ValueRow[] {
    const result = RESULTS.find(({ value }) => sameValue(value, item.calibration_result));
    return [
      ...this.fixedRows(item),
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

  setSupplier({ id, code, name }: CodeName): void {
    Object.assign(this.form.value, { calibration_supplier_id: id, supplier_code: code, supplier_name: name });
  }

  /** With nothing to save the button adds a measurement. */
  async saveItem(): Promise<void> {
    if (!this.form.changed) return this.measurements.add();
    await this.saving.run(async () => {
      await this.record.announce(this.save(async () => (await this.record.look()).item));
      void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
      void this.record.load();
      await new Promise((resolve) => setTimeout(resolve, SECOND_TAP));
    });
  }

  async decline(): Promise<void> {
    const isDone = await this.close('CALIBRATION_P.SURE_CANCEL', () =>
      this.server.put(this.path, { ...this.form.value, calibration_status: CANCELLED }),
    );
    if (isDone) void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
  }

  /** The request takes nothing along, and afterwards nobody can enter what was typed. */
  async archive(): Promise<void> {
    await this.close('CALIBRATION_P.SURE_ARCHIVE', async () => {
      if (this.form.changed) await this.save(async () => (await this.read()).item);
      await this.server.delete(this.path);
    });
  }

  canLeave(direction: Direction): boolean | Promise<boolean> {
    return this.dialogCtrl.mayLeave(direction, this.form.changed || this.measurements.hasUnsaved);
  }

  private async read(): Promise<CalibrationBundle> {
    return (await this.server.get<Data<CalibrationBundle>>(this.path)).data;
  }

  private save(read: () => Promise<Calibration>): Promise<void> {
    return this.form.store(read, (item) => {
      // As it has just been read.
      if (isClosed(this.form.toJSON())) throw new ChangedMeanwhile('DATA_NOT_UPDATED');
      return this.server.put(this.path, item);
    });
  }

  private async close(question: string, send: () => Promise<unknown>): Promise<boolean> {
    // Nobody can enter it afterwards.
    if (!(await this.measurements.sendUnsaved())) return false;
    const isDone = await this.record.change({
      ask: () => this.dialogCtrl.stdConfirm('CONFIRM', question, 'OK', 'CANCEL'),
      send,
      about: ({ item, details }) => [this.allRows(item), details],
    });
    const { value } = this.record;
    if (!isDone || !value || isClosed(value.item)) return isDone;
    // Only what was typed has arrived.
    void this.dialogCtrl.presentToast('NO_NETWORK');
    return false;
  }
}
