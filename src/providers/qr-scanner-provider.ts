import { inject, Injectable } from '@angular/core';
import { BarcodeCamera } from '../platform/barcode-camera/barcode-camera';
import { IDataScanner, SpeedataScanner } from '../platform/handheld-scanner';
import { DeviceStorage } from './device-storage';
import { DialogProvider } from './dialog-provider';

interface ScanResult {
  text: string;
  /** The user left, or the reader gave nothing. */
  cancelled: boolean;
}

const NOTHING: ScanResult = { text: '', cancelled: true };

/** A second pull of an iData handheld's trigger within this time means the first. */
const IDATA_PAUSE = 3000;

/** Reads one code with the reader that the user has chosen for this device. */
@Injectable({ providedIn: 'root' })
export class QrScannerProvider {
  private readonly camera = inject(BarcodeCamera);
  private readonly speedata = inject(SpeedataScanner);
  private readonly idata = inject(IDataScanner);
  private readonly dialogCtrl = inject(DialogProvider);

  /** The camera (false, "false"), the scanner of an iData T1 ("idataT1") or that of a Speedata (any other value). */
  use_flash: boolean | string = false;
  /** What the camera's screen asks for. */
  private prompt = '';
  private is_scanning = false;

  constructor() {
    void inject(DeviceStorage)
      .get<boolean | string>('flash_scanner')
      .then((stored) => (this.use_flash = stored ?? this.use_flash));
  }

  /** The camera shows the prompt, or the last one when there is none. */
  async scan(prompt = ''): Promise<ScanResult> {
    if (this.use_flash === 'idataT1') return this.scanIData();
    if (this.use_flash && this.use_flash !== 'false') return this.scanSpeedata();
    this.prompt = prompt || this.prompt;
    return result(await this.camera.read(this.prompt));
  }

  /** For screens that only want the text: trimmed, and undefined when there is none. Tells the user of a failure. */
  async scanText(prompt = ''): Promise<string | undefined> {
    try {
      const { text, cancelled } = await this.scan(prompt);
      return cancelled ? undefined : text.trim() || undefined;
    } catch (failure) {
      this.dialogCtrl.handle_error(failure);
      return undefined;
    }
  }

  /** The asset's code in the text of its label, which may be a web address or hold more behind a "*". */
  getAssetCode(text: string): string {
    if (!text.includes('?')) return text.split('*')[0];
    const item = text
      .split('?')[1]
      .split('&')
      .find((part) => part.startsWith('eq_code='));
    return item?.slice('eq_code='.length) ?? text;
  }

  private async scanIData(): Promise<ScanResult> {
    if (this.is_scanning) return NOTHING;
    this.is_scanning = true;
    setTimeout(() => (this.is_scanning = false), IDATA_PAUSE);
    return result(await this.idata.read());
  }

  private async scanSpeedata(): Promise<ScanResult> {
    try {
      await this.speedata.start();
    } catch (error) {
      console.debug('No such scanner here: the camera is used from now on', error);
      this.use_flash = false;
      return NOTHING;
    }
    try {
      return { text: await this.speedata.read(), cancelled: false };
    } catch (error) {
      console.debug('The scanner read nothing', error);
      return NOTHING;
    }
  }
}

function result(text: string | null): ScanResult {
  return text === null ? NOTHING : { text, cancelled: false };
}
