import { inject, Injectable, NgZone } from '@angular/core';
import { Subject } from 'rxjs';
import { BluetoothMeter, FoundMeter } from '../platform/bluetooth-meter';
import { DialogProvider } from './dialog-provider';

/** The handheld measuring device. Once connected it stays so for all screens, until the user disconnects it. */
@Injectable({ providedIn: 'root' })
export class MeasuringDevice {
  private readonly meter = inject(BluetoothMeter);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly zone = inject(NgZone);
  /** Also kept when it is out of reach, to be found again without a search. */
  private device?: FoundMeter;

  connected = false;
  connecting = false;
  readonly readings = new Subject<number>();

  get name(): string {
    return this.connected ? this.device!.name : '';
  }

  async connect(): Promise<void> {
    this.connecting = true;
    try {
      this.device ??= await this.meter.find();
      if (!this.device) return void this.dialogCtrl.presentToast('NO_BLUETOOTH_DEVICE_FOUND');
      await this.meter.connect(this.device.address, {
        measured: (text) => this.zone.run(() => this.take(text)),
        gone: () => this.zone.run(() => (this.connected = false)),
      });
      this.connected = true;
      this.tell('BLUETOOTH_DEVICE_IS_CONNECTED', this.device);
    } catch (error) {
      this.device = undefined;
      const reason = error instanceof Error ? error.message : '';
      const isForUser = ['BLUETOOTH_NOT_ACTIVATED', 'PERMISSION_MISSING'].includes(reason);
      if (isForUser) void this.dialogCtrl.stdAlert('ALERT', reason, 'CLOSE');
      else void this.dialogCtrl.presentToast('NO_BLUETOOTH_DEVICE_FOUND');
    } finally {
      this.connecting = false;
    }
  }

  async disconnect(): Promise<void> {
    const { device } = this;
    if (!device) return;
    try {
      await this.meter.disconnect(device.address);
      this.connected = false;
      this.device = undefined;
      this.tell('BLUETOOTH_DEVICE_IS_DISCONNECTED', device);
    } catch (error) {
      this.dialogCtrl.handle_error(error);
    }
  }

  /** The number may stand among other things, its unit for one. A device writes no thousands, but maybe a comma. */
  private take(text: string): void {
    const number = /[-+]?\d+(\.\d+)?/.exec(text.replace(',', '.'))?.[0];
    if (number) this.readings.next(Number(number));
  }

  private tell(key: string, { name }: FoundMeter): void {
    void this.dialogCtrl.presentToast(this.dialogCtrl.text(key, { device: name }));
  }
}
