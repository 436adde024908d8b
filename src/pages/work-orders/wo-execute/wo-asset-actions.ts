import { Component, inject } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { TIMEOUT } from '../../../providers/offline/queue-requests';
import { QrScannerProvider } from '../../../providers/qr-scanner-provider';
import { WORK_ORDERS } from '../../../providers/records/work-order-paths';
import { RIGHTS } from '../../../providers/records/site-config';
import { mapDots } from '../../pickers/map-dot';
import { WorkOrderExecution } from './execution';

/** Beside the work order's asset: where it stands, and another one when the fault turns out to be there. */
@Component({
  selector: 'wo-asset-actions',
  imports: [SCREEN_PARTS],
  template: `
    @if (hasPlace) {
      <ion-button fill="clear" [attr.aria-label]="'MAP' | translate" (click)="openMap()">
        <ion-icon slot="icon-only" name="map" aria-hidden="true" />
      </ion-button>
    }
    @if (canChange) {
      <ion-button
        fill="clear"
        [attr.aria-label]="'CHANGE_ASSET' | translate"
        [disabled]="changing.busy"
        (click)="updateWoAssetList()"
      >
        <ion-icon slot="icon-only" name="swap-horizontal" aria-hidden="true" />
      </ion-button>
      <ion-button
        fill="clear"
        [attr.aria-label]="'CHANGE_ASSET_BY_SCAN' | translate"
        [disabled]="changing.busy"
        (click)="updateWoAsset()"
      >
        <ion-icon slot="icon-only" name="qr-code-outline" aria-hidden="true" />
      </ion-button>
    }
  `,
  styles: `
    :host {
      display: flex;
    }
  `,
})
export class WorkOrderAssetActions {
  private readonly execution = inject(WorkOrderExecution);
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly qrscanner = inject(QrScannerProvider);
  private readonly ur_02 = inject(AuthProvider).getUserRight(RIGHTS.work_orders);
  protected readonly changing = new Action();

  protected get hasPlace(): boolean {
    return mapDots(this.execution.wo, '').length > 0;
  }

  protected get canChange(): boolean {
    const { wo, config, mayWork } = this.execution;
    return (this.ur_02 > 1 || mayWork) && (wo.type_type === 'CORR' || config.config_96 === 1);
  }

  async updateWoAssetList(): Promise<void> {
    const asset = await this.navigation.openModal('ModalSearchAssetPage');
    if (asset) await this.change(asset.code);
  }

  /** The label's text is the code. */
  async updateWoAsset(): Promise<void> {
    const code = await this.qrscanner.scanText(this.dialogCtrl.text('SCAN_QR_CODE_ASSET'));
    if (code) await this.change(code);
  }

  openMap(): void {
    const dots = mapDots(this.execution.wo, this.dialogCtrl.text('REQUEST'));
    void this.navigation.openModal('ModalMapPage', { dots });
  }

  private async change(asset_code: string): Promise<void> {
    const { execution } = this;
    await this.changing.run(async () => {
      const change = { field: 'asset_code', value: asset_code };
      const path = `${WORK_ORDERS}/${execution.wo_id}`;
      const isChanged = await execution.change({
        about: ({ wo }) => wo.asset_code,
        send: () => this.server.patch(path, change, { timeout: TIMEOUT }),
      });
      if (isChanged && execution.wo.asset_code === asset_code)
        void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
    }, 'LOADING');
  }
}
