import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { standIn } from './stand-in';

const NAME_PREFIX = 'ZC1000';
const SERVICE = '0000ffe0-0000-1000-8000-00805f9b34fb';
const VALUE = '0000ffe4-0000-1000-8000-00805f9b34fb';

/** How long a device is looked for, and how long one may take to answer. */
const PATIENCE = 10_000;

export interface FoundMeter {
  address: string;
  name: string;
}

/** Who is told of a connected device: each text that it has measured, and that it is gone. */
export interface MeterListener {
  measured(text: string): void;
  gone(): void;
}

/** The handheld measuring device, over Bluetooth LE. */
@Injectable({ providedIn: 'root' })
export class BluetoothMeter {
  /** The first device in reach; undefined when there is none. Fails when Bluetooth is off or refused. */
  async find(): Promise<FoundMeter | undefined> {
    if (standIn.meter) return { address: 'stand-in', name: standIn.meter.name };
    const ble = await client();
    if (!Capacitor.isNativePlatform()) {
      // A browser shows the devices itself and lets the user choose.
      const chosen = await ble
        .requestDevice({ namePrefix: NAME_PREFIX, optionalServices: [SERVICE] })
        .catch(() => undefined);
      return chosen && { address: chosen.deviceId, name: chosen.name ?? '' };
    }
    let timer: ReturnType<typeof setTimeout>;
    const found = new Promise<FoundMeter | undefined>((resolve, reject) => {
      timer = setTimeout(() => resolve(undefined), PATIENCE);
      const take = ({ device }: { device: { deviceId: string; name?: string } }) =>
        resolve({ address: device.deviceId, name: device.name?.trim() ?? '' });
      ble.requestLEScan({ namePrefix: NAME_PREFIX, allowDuplicates: false }, take).catch(reject);
    });
    return found.finally(() => {
      clearTimeout(timer);
      void ble.stopLEScan();
    });
  }

  async connect(address: string, listener: MeterListener): Promise<void> {
    if (standIn.meter) {
      standIn.meter.measure = (text) => listener.measured(text);
      return;
    }
    const ble = await client();
    await ble.connect(address, () => listener.gone(), { timeout: PATIENCE });
    try {
      await ble.startNotifications(address, SERVICE, VALUE, (value) =>
        listener.measured(new TextDecoder().decode(value)),
      );
    } catch (error) {
      // As long as it is connected no search finds it.
      await ble.disconnect(address).catch(() => undefined);
      throw error;
    }
  }

  async disconnect(address: string): Promise<void> {
    if (!standIn.meter) await (await client()).disconnect(address);
  }
}

async function client() {
  const { BleClient } = await import('@capacitor-community/bluetooth-le');
  const isReady = await BleClient.initialize({ androidNeverForLocation: true })
    .then(() => BleClient.isEnabled())
    .catch((error: unknown) => {
      if (/denied/i.test(String(error))) throw new Error('PERMISSION_MISSING');
      return false;
    });
  if (!isReady) throw new Error('BLUETOOTH_NOT_ACTIVATED');
  return BleClient;
}
