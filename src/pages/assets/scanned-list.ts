import { Directive, inject } from '@angular/core';
import type { PagedList } from '../../components/paged-list/paged-list';
import type { CodeName } from '../../providers/records/code-name';
import { DialogProvider } from '../../providers/dialog-provider';
import { Navigation } from '../../providers/navigation/navigation';
import { QrScannerProvider } from '../../providers/qr-scanner-provider';

/** A list of records that carry labels: one is found by search, or opened at once by its label. */
@Directive()
export abstract class ScannedList {
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly qrscanner = inject(QrScannerProvider);

  protected abstract readonly title: string;
  /** What the scanner asks for. */
  protected abstract readonly prompt: string;
  protected abstract readonly page: 'AssetParameterPage' | 'AssetMouldPage';
  abstract readonly records: PagedList<CodeName>;

  ionViewWillEnter(): void {
    if (!this.records.rows.length) void this.records.initializeList();
  }

  getItem(record: CodeName): void {
    void this.navigation.push(this.page, { ...record });
  }

  /** The label holds nothing but the code. */
  async scanQRcode(): Promise<void> {
    const code = await this.qrscanner.scanText(this.dialogCtrl.text(this.prompt));
    if (code) await this.navigation.push(this.page, { code });
  }
}
