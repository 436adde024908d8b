import { booleanAttribute, Component, inject, input, output } from '@angular/core';
import { BasicDataProvider } from '../../providers/records/basic-data-provider';
import { DialogProvider } from '../../providers/dialog-provider';
import { Navigation } from '../../providers/navigation/navigation';
import { QrScannerProvider } from '../../providers/qr-scanner-provider';
import { isOffline, RequestFailure } from '../../providers/server/request-failure';
import { CONFIG } from '../../providers/records/site-config';
import { SparePartData, SpDataProvider } from '../../providers/records/sp-data-provider';
import { SCREEN_PARTS } from '../screen-parts';

/** Who waits longer for a scanned part scans it again. */
const LOOKUP = { timeout: 15_000 };

/** What the spare-part picker gives. */
export interface SparePartPick {
  id: number;
  code: string;
  name: string;
  specification: string;
  storage_bin: string;
  current_quantity: number;
  unit: string;
}

/** What a line of a document shows of its part. */
export interface LinePart {
  sp_code: string;
  sp_name: string;
  sp_specification: string;
  sp_storage_bin: string;
  sp_unit: string;
}

/** The part as chosen, with how much of it there is. */
export interface ChosenPart extends LinePart {
  sp_current_quantity: number;
}

/** A label that was read, and its part once the register has answered; else a text that says why there is none. */
interface ScannedPart {
  label: string;
  part: Promise<ChosenPart | string>;
}

/** A document line's rows for its part, which is scanned or picked from the register. */
@Component({
  selector: 'spare-part-chooser',
  imports: [SCREEN_PARTS],
  template: `
    @let part = line();
    <ion-item [class.f_error]="!part.sp_code">
      <ion-label>
        <p>{{ 'SPARE_PART_CODE' | translate }}</p>
        @if (part.sp_code) {
          <h2>{{ part.sp_code }}</h2>
          {{ part.sp_name }} {{ part.sp_specification }}
        } @else {
          {{ 'REQUIRED' | translate }}
        }
      </ion-label>
      <ion-button
        slot="end"
        fill="outline"
        [disabled]="locked()"
        [attr.aria-busy]="busy() || null"
        [attr.aria-label]="'SCAN' | translate"
        (click)="scanQRcode()"
      >
        <ion-icon slot="icon-only" name="qr-code" aria-hidden="true" />
      </ion-button>
      <ion-button
        slot="end"
        fill="outline"
        [disabled]="locked()"
        [attr.aria-label]="'SEARCH' | translate"
        (click)="openModalSearchSP()"
      >
        <ion-icon slot="icon-only" name="list" aria-hidden="true" />
      </ion-button>
    </ion-item>
    @if (part.sp_storage_bin) {
      <ion-item>
        <ion-label>{{ 'STORAGE_BIN' | translate }}</ion-label>
        <span slot="end" class="value">{{ part.sp_storage_bin }}</span>
      </ion-item>
    }
  `,
  styles: `
    ion-button {
      width: 52px;
      height: 48px;
      margin-inline-start: 8px;
      font-size: 1rem;
    }
  `,
})
export class SparePartChooser {
  private readonly navigation = inject(Navigation);
  private readonly qrscanner = inject(QrScannerProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly spCtrl = inject(SpDataProvider);
  private readonly basicCtrl = inject(BasicDataProvider);

  readonly line = input.required<LinePart>();
  /** What the picker is opened with, such as {stock_code, list: 'issue'}. */
  readonly params = input<object>({});
  /** Another part is being looked up. */
  readonly busy = input(false, { transform: booleanAttribute });
  readonly locked = input(false, { transform: booleanAttribute });
  /** Another part, for the line to take over. */
  readonly chosen = output<ChosenPart>();
  readonly scanned = output<ScannedPart>();

  async openModalSearchSP(): Promise<void> {
    const pick = await this.navigation.openModal('ModalSearchSparePartPage', this.params());
    if (!pick) return;
    this.chosen.emit({
      sp_code: pick.code,
      sp_name: pick.name,
      sp_specification: pick.specification,
      sp_storage_bin: pick.storage_bin,
      sp_unit: pick.unit,
      sp_current_quantity: pick.current_quantity,
    });
  }

  async scanQRcode(): Promise<void> {
    const code = await this.qrscanner.scanText(this.dialogCtrl.text('SCAN_QR_CODE_SP'));
    if (code) this.scanned.emit({ label: code.trim(), part: this.lookUp(code) });
  }

  private async lookUp(code: string): Promise<ChosenPart | string> {
    try {
      const data = await this.spCtrl.getSpData(code, LOOKUP);
      const { sp_code, sp_name, sp_specification, sp_storage_bin = '', sp_unit, sp_current_quantity } = data.item;
      const part = { sp_code, sp_name, sp_specification, sp_storage_bin, sp_unit, sp_current_quantity };
      return { ...part, ...this.inStock(data) };
    } catch (failure) {
      return this.reason(failure);
    }
  }

  private reason(failure: unknown): string {
    if (isOffline(failure)) return 'NO_NETWORK';
    // A reply without a part is no refusal.
    const isUnknown = !(failure instanceof RequestFailure) || failure.code === 404;
    return isUnknown ? 'NOT_FOUND' : this.dialogCtrl.errorText(failure);
  }

  /** The register's own quantity is the sum of all stocks; the document is about one. */
  private inStock({ stocks = [] }: SparePartData): Partial<ChosenPart> {
    const { stock_code } = this.params() as { stock_code?: string };
    const isSpread = Number(this.basicCtrl.config(CONFIG.several_stocks)) > 0;
    if (!isSpread || !stock_code || !stocks.length) return {};
    const here = stocks.find(({ location_code }) => location_code === stock_code);
    return { sp_current_quantity: here?.stock_quantity ?? 0, sp_storage_bin: here?.stock_bin ?? '' };
  }
}
