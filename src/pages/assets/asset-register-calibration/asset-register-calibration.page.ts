import { Component, inject } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { day, freefieldRows, ValueRow } from '../../../components/value-rows';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Data, EamServer } from '../../../providers/server/eam-server';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { assetPath } from '../asset';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    AssetRegisterCalibrationPage: Opening<{ asset_code: string }>;
  }
}

/** How an asset is calibrated. Free fields stand beside these, named by the site's definitions. */
interface CalibrationSettings {
  /** In months. */
  calibration_period: number | string | null;
  /** In days. */
  calibration_preparation: number | string | null;
  calibration_next_date: string | null;
  calibration_status: number | string;
  supplier: string | null;
}

interface PastCalibration {
  id: number;
  result: number | string;
  remarks: string | null;
  date: string | number | null;
}

const RESULTS: Record<string, { text: string; color: string }> = {
  1: { text: 'NOT_QUALIFIED', color: 'danger' },
  2: { text: 'QUALIFIED', color: 'secondary' },
};
const STATES: Record<string, string> = { 0: 'INACTIVE', 1: 'ACTIVE' };

/** When an asset is calibrated next, and what came of it so far. */
@Component({
  selector: 'page-asset-register-calibration',
  imports: [SCREEN_PARTS, IonBadge],
  templateUrl: './asset-register-calibration.page.html',
})
export class AssetRegisterCalibrationPage {
  private readonly server = inject(EamServer);
  protected readonly auth = inject(AuthProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly freefields = inject(BasicDataProvider).getFreefields('asset_calibration');
  private readonly asset_code = pageParams<'AssetRegisterCalibrationPage'>().asset_code;

  readonly record = new LoadedRecord(async () => {
    type Reply = Data<{ item: CalibrationSettings; calibrations: PastCalibration[] }>;
    return (await this.server.get<Reply>(`${assetPath(this.asset_code)}/calibrations`)).data;
  });

  constructor() {
    void this.record.load();
  }

  protected rows(asset: CalibrationSettings): ValueRow[] {
    const { calibration_period: months, calibration_preparation: days, calibration_status: status } = asset;
    const text = (key: string) => this.dialogCtrl.text(key);
    const state = STATES[status];
    return [
      ['PERIOD', months, months && text('MONTH_S')],
      ['PREPARATION', days, days && text('DAY_S')],
      ['NEXT_DATE', day(asset.calibration_next_date ?? '')],
      ['CALIBRATION_COMPANY', asset.supplier],
      ['STATUS', state && `${status}. ${text(state)}`],
      ...freefieldRows(this.freefields, asset),
    ];
  }

  protected resultOf({ result }: PastCalibration): (typeof RESULTS)[string] | undefined {
    return RESULTS[result];
  }
}
