import { inject, Injectable } from '@angular/core';
import { NfcReader } from '../../../platform/nfc-reader';
import { RfidReader } from '../../../platform/rfid-reader';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { QrScannerProvider } from '../../../providers/qr-scanner-provider';
import { CONFIG } from '../../../providers/records/site-config';
import { TaskProvider } from '../../../providers/offline/task-provider';
import type { WoTask } from '../../../providers/records/work-order-task';
import { hasParameter } from './task-result';

/** The kinds of tag that a task may ask for. */
export const [QR_CODE, RFID_TAG, NFC_TAG] = [1, 2, 3];

/** Problems of the reader that are the user's to solve. */
const READER_ALERTS = ['NFC_IS_NOT_ACTIVATED', 'NFC_IS_EMPTY', 'TAG_READER_UNAVAILABLE'];

/**
 * Lets the technician prove by a code or tag that he is at the right asset. The one that he has shown last counts for
 * all tasks that ask for it.
 */
@Injectable({ providedIn: 'root' })
export class ScanCheck {
  private readonly taskCtrl = inject(TaskProvider);
  private readonly basicCtrl = inject(BasicDataProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly qrscanner = inject(QrScannerProvider);
  private readonly nfc = inject(NfcReader);
  private readonly rfid = inject(RfidReader);

  /** A task with a QR code; true at once when it was the last one scanned. */
  async scanQRcode(task: WoTask): Promise<boolean> {
    const isParameter = hasParameter(task) && !Number(this.basicCtrl.config(CONFIG.scan_assets_only));
    const code = (isParameter ? task.parameter_code : task.asset_code).trim();
    if (code === this.taskCtrl.last_qr_code) return true;
    const prompt = this.dialogCtrl.text(isParameter ? 'SCAN_QR_CODE_PARAMETER' : 'SCAN_QR_CODE_ASSET');
    const isRight = await this.scanFor(code, `${prompt}: ${code}`);
    if (isRight) this.taskCtrl.last_qr_code = code;
    return isRight;
  }

  /** Scans one label, which may hold the code alone or among other things. Tells the user of a wrong one. */
  async scanFor(expected: string, prompt: string): Promise<boolean> {
    const scanned = await this.qrscanner.scanText(prompt);
    if (!scanned) return false;
    if (scanned === expected || this.qrscanner.getAssetCode(scanned).trim() === expected) return true;
    const message = this.dialogCtrl.text('QR_CODE_DO_NOT_MATCH', { expected, scanned });
    void this.dialogCtrl.stdAlert('ALERT', message, 'CLOSE');
    return false;
  }

  /**
   * The tag that has to be read before the task, 0 for none. A task that the user opens from the list counts only an
   * NFC tag that he has just found it by.
   */
  dueTag(task: WoTask, isFirst: boolean): number {
    const { last_epc_rfid, last_nfc_code } = this.taskCtrl;
    switch (Number(task.wo_task_man_scan)) {
      case RFID_TAG:
        return !isFirst && last_epc_rfid === rfidCode(task) ? 0 : RFID_TAG;
      case NFC_TAG:
        return last_nfc_code === (isFirst ? task.rfid_code : tagCode(task)) ? 0 : NFC_TAG;
      default:
        return 0;
    }
  }

  /** Waits for the task's tag; true when it was the right one. */
  async readTag(task: WoTask, signal: AbortSignal): Promise<boolean> {
    return Number(task.wo_task_man_scan) === RFID_TAG ? this.readRfid(task, signal) : this.readNfc(task, signal);
  }

  /** Waits for any NFC tag; undefined when it can't be read, which the user is told, or the wait is ended. */
  async readNfcText(signal: AbortSignal): Promise<string | undefined> {
    try {
      const text = await this.nfc.read(signal);
      if (text === '') throw new Error('NFC_IS_EMPTY');
      return text;
    } catch (failure) {
      this.report(failure);
      return undefined;
    }
  }

  private async readNfc(task: WoTask, signal: AbortSignal): Promise<boolean> {
    const text = await this.readNfcText(signal);
    if (text === undefined) return false;
    if (text !== tagCode(task)) return this.refuse('NFC_TAG_DO_NOT_MATCH', task);
    this.taskCtrl.last_nfc_code = text;
    return true;
  }

  private async readRfid(task: WoTask, signal: AbortSignal): Promise<boolean> {
    try {
      const code = await this.rfid.read(signal);
      if (code === undefined) return false;
      if (code.trim().toLowerCase() !== rfidCode(task)) return this.refuse('RFID_TAG_DO_NOT_MATCH', task);
      this.taskCtrl.last_epc_rfid = rfidCode(task);
      return true;
    } catch (failure) {
      this.report(failure);
      return false;
    }
  }

  private refuse(key: string, { asset_code: expected }: WoTask): false {
    void this.dialogCtrl.stdAlert('ALERT', this.dialogCtrl.text(key, { expected }), 'CLOSE');
    return false;
  }

  private report(failure: unknown): void {
    const message = failure instanceof Error ? failure.message : '';
    if (READER_ALERTS.includes(message)) void this.dialogCtrl.stdAlert('ALERT', message, 'CLOSE');
    else this.dialogCtrl.handle_error(failure);
  }
}

/** The tag may carry a code of its own. */
function tagCode({ rfid_code, asset_code }: WoTask): string {
  return rfid_code || asset_code;
}

/** Readers write the code in either case. */
function rfidCode(task: WoTask): string {
  return tagCode(task).trim().toLowerCase();
}
