import { Component, inject, viewChild } from '@angular/core';
import { IonInput } from '@ionic/angular/ion-input';
import { DataChart } from '../../../components/chart/data-chart';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { NumberInput } from '../../../components/form/number-input';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { type Direction, pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { QrScannerProvider } from '../../../providers/qr-scanner-provider';
import { refusedWith } from '../../../providers/server/request-failure';
import { RIGHTS } from '../../../providers/records/site-config';
import { LimitNote } from '../limit-note';
import { ReadingVisit } from './reading-visit';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    /** A parameter by its code; without one the user scans its label here. */
    AssetParameterPage: Opening<{ code?: string; parameter_code?: string }>;
  }
}

/** One measuring point with its curve. Who may, takes a reading here, and corrects it until the screen is left. */
@Component({
  selector: 'page-asset-parameter',
  imports: [SCREEN_PARTS, DataChart, IonInput, LimitNote, NumberInput],
  templateUrl: './asset-parameter.page.html',
  styleUrl: './asset-parameter.page.css',
})
export class AssetParameterPage {
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly qrscanner = inject(QrScannerProvider);
  private readonly field = viewChild(IonInput);
  readonly mayRead = inject(AuthProvider).getUserRight(RIGHTS.parameters) > 1;

  protected code = '';
  readonly record = new LoadedRecord(() => ReadingVisit.begin(this.server, this.code, this.dialogCtrl.text('VALUE')));

  reading: string | number | null = '';
  readonly saving = new Action();
  /** The number in the field is still to be saved: the last try has failed. */
  notSaved = false;

  constructor() {
    const { parameter_code, code } = pageParams<'AssetParameterPage'>();
    void this.refreshParameter(parameter_code ?? code);
  }

  canLeave(direction: Direction): boolean | Promise<boolean> {
    return this.dialogCtrl.mayLeave(direction, this.reading !== '' && this.reading !== null);
  }

  async refreshParameter(code?: string): Promise<void> {
    if (!code) return;
    const before = this.record.value;
    this.code = code;
    await this.record.load();
    if (before && before !== this.record.value) this.empty();
  }

  async scanQRcode(): Promise<void> {
    if (!(await this.canLeave('back'))) return;
    await this.refreshParameter(await this.qrscanner.scanText(this.dialogCtrl.text('SCAN_QR_CODE_PARAMETER')));
  }

  async recordReading(): Promise<void> {
    const { reading, record } = this;
    const visit = record.value;
    if (!visit || record.busy || this.saving.busy) return;
    if (reading === null || reading === '') return this.field()?.setFocus();
    if (visit.isFixed && !(await this.dialogCtrl.stdConfirm('CONFIRM', 'READING_STAYS', 'SAVE', 'CANCEL'))) return;
    const said = await this.saving.run(() => this.save(visit, reading));
    if (said) void this.dialogCtrl.presentToast(said);
    // Another parameter may have been scanned in the meantime.
    if (visit !== record.value) return;
    if (!said) this.notSaved = !Number.isNaN(Number(reading));
    else if (reading === this.reading) this.empty();
  }

  private async save(visit: ReadingVisit, reading: string | number): Promise<string> {
    try {
      return await visit.save(reading);
    } catch (failure) {
      if (refusedWith(failure, 404)) void this.navigation.closePage(this);
      throw failure;
    }
  }

  private empty(): void {
    this.reading = '';
    this.notSaved = false;
  }
}
