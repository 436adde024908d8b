import { Component, inject, input } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { GeoLocation } from '../../../platform/geo-location';
import { Action } from '../../../providers/action';
import { DialogProvider } from '../../../providers/dialog-provider';
import { EamServer } from '../../../providers/server/eam-server';
import { RunningSaves } from '../../../providers/running-saves';
import { Asset, assetPath, assetSave } from '../asset';

/** Tells the server that the asset stands where the user is. */
@Component({
  selector: 'asset-position',
  imports: [SCREEN_PARTS],
  template: `
    <ion-button expand="block" fill="outline" [disabled]="locating.busy" (click)="setAssetLocation()">
      <ion-icon slot="start" name="locate" aria-hidden="true" />
      {{ 'GEOLOCATION' | translate }}
    </ion-button>
  `,
  styles: `
    :host {
      display: block;
      margin: var(--gap) var(--side);
    }
  `,
})
export class AssetPosition {
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly geolocation = inject(GeoLocation);
  private readonly saves = inject(RunningSaves);

  readonly asset = input.required<Asset>();
  protected readonly locating = new Action();

  async setAssetLocation(): Promise<void> {
    const locating = this.locating.run(async () => {
      const position = await this.geolocation.current({ maximumAge: 3_000, timeout: 5_000 }).catch(() => undefined);
      if (!position) return void this.dialogCtrl.stdAlert('ALERT', 'POSITION_CANNOT_BE_FOUND', 'CLOSE');
      const { longitude, latitude, altitude = null } = position;
      await this.server.put(`${assetPath(this.asset().asset_code)}/geolocation`, { longitude, latitude, altitude });
      void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
    });
    await this.saves.run(assetSave(this.asset()), locating);
  }
}
