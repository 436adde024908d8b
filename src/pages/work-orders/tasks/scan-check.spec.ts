import { TestBed } from '@angular/core/testing';
import { NfcReader } from '../../../platform/nfc-reader';
import { RfidReader } from '../../../platform/rfid-reader';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { QrScannerProvider } from '../../../providers/qr-scanner-provider';
import { TaskProvider } from '../../../providers/offline/task-provider';
import type { WoTask } from '../../../providers/records/work-order-task';
import { ScanCheck, NFC_TAG, RFID_TAG } from './scan-check';

const task = (more: Partial<WoTask>) =>
  ({ asset_code: 'P-1 ', parameter_id: 0, parameter_code: '', rfid_code: '', ...more }) as WoTask;

describe('ScanCheck', () => {
  let scanCheck: ScanCheck;
  let taskCtrl: TaskProvider;
  const scanText = vi.fn();
  const alert = vi.fn();
  const { signal } = new AbortController();

  beforeEach(() => {
    scanCheck = TestBed.inject(ScanCheck);
    taskCtrl = TestBed.inject(TaskProvider);
    vi.spyOn(TestBed.inject(QrScannerProvider), 'scanText').mockImplementation(scanText.mockReset());
    vi.spyOn(TestBed.inject(DialogProvider), 'stdAlert').mockImplementation(alert.mockReset());
  });

  it('asks for the label once as long as the tasks are on the same asset', async () => {
    scanText.mockResolvedValueOnce('https://eam/?site=1&eq_code=P-1');
    expect(await scanCheck.scanQRcode(task({}))).toBe(true);
    expect(await scanCheck.scanQRcode(task({}))).toBe(true);
    expect(scanText).toHaveBeenCalledExactlyOnceWith('SCAN_QR_CODE_ASSET: P-1');

    scanText.mockResolvedValueOnce('P-1');
    expect(await scanCheck.scanQRcode(task({ asset_code: 'P-2' }))).toBe(false);
    expect(alert).toHaveBeenCalledOnce();
    scanText.mockResolvedValueOnce(undefined);
    expect(await scanCheck.scanQRcode(task({ asset_code: 'P-2' }))).toBe(false);
    expect(alert).toHaveBeenCalledOnce();
    expect(taskCtrl.last_qr_code).toBe('P-1');
  });

  it.each([
    ['', 'TEMP'],
    ['0', 'TEMP'],
    ['1', 'P-1'],
  ])('with configuration 17 "%s" a reading needs the label of %s', async (config, code) => {
    vi.spyOn(TestBed.inject(BasicDataProvider), 'config').mockReturnValue(config);
    scanText.mockResolvedValue(code);
    expect(await scanCheck.scanQRcode(task({ parameter_id: 7, parameter_code: 'TEMP' }))).toBe(true);
  });

  it('compares RFID codes without their case, NFC texts to the letter', async () => {
    const rfid = vi.spyOn(TestBed.inject(RfidReader), 'read').mockResolvedValue(' e200ab ');
    const tagged = task({ wo_task_man_scan: RFID_TAG, rfid_code: 'E200AB' });
    expect(scanCheck.dueTag(tagged, false)).toBe(RFID_TAG);
    expect(await scanCheck.readTag(tagged, signal)).toBe(true);
    expect(scanCheck.dueTag(tagged, false)).toBe(0);
    expect(scanCheck.dueTag(tagged, true)).toBe(RFID_TAG);
    rfid.mockRejectedValue(new Error('TAG_READER_UNAVAILABLE'));
    expect(await scanCheck.readTag(tagged, signal)).toBe(false);

    const nfc = vi.spyOn(TestBed.inject(NfcReader), 'read').mockResolvedValue('p-3');
    const held = task({ wo_task_man_scan: NFC_TAG, asset_code: 'P-3' });
    expect(await scanCheck.readTag(held, signal)).toBe(false);
    nfc.mockResolvedValue('P-3');
    expect(await scanCheck.readTag(held, signal)).toBe(true);
    expect(scanCheck.dueTag(held, false)).toBe(0);
    nfc.mockResolvedValue('');
    expect(await scanCheck.readTag(held, signal)).toBe(false);
    expect(alert.mock.calls.map(([, text]) => text)).toEqual([
      'TAG_READER_UNAVAILABLE',
      'NFC_TAG_DO_NOT_MATCH',
      'NFC_IS_EMPTY',
    ]);
  });
});
