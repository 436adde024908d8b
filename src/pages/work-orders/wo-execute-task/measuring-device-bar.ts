import { Component, inject } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { MeasuringDevice } from '../../../providers/measuring-device';

/** Connects the handheld measuring device, whose values then arrive as readings. */
@Component({
  selector: 'measuring-device-bar',
  imports: [SCREEN_PARTS],
  template: `
    <span>{{ device.name || ('MEASURING_DEVICE' | translate) }}</span>
    @if (device.connected) {
      <ion-button fill="outline" (click)="device.disconnect()">{{ 'DISCONNECT' | translate }}</ion-button>
    } @else {
      <ion-button fill="outline" [disabled]="device.connecting" (click)="device.connect()">
        @if (device.connecting) {
          <ion-spinner slot="start" name="crescent" />
        } @else {
          <ion-icon slot="start" name="bluetooth" aria-hidden="true" />
        }
        {{ 'CONNECT' | translate }}
      </ion-button>
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 8px;
      padding: 4px var(--gap);
      background: #fff;
      border-bottom: 1px solid var(--ion-border-color);
    }

    span {
      flex: 1;
    }
  `,
})
export class MeasuringDeviceBar {
  protected readonly device = inject(MeasuringDevice);
}
