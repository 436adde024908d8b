/*
 * Checks that `connect` gives up the Bluetooth link when notifications can't be started, and still
 * rejects with the error that caused it.
 */
import { TestBed } from '@angular/core/testing';
import { BleClient } from '@capacitor-community/bluetooth-le';
import { BluetoothMeter } from './bluetooth-meter';

it('lets go of a device that tells no values: nobody could find it again', async () => {
  vi.spyOn(BleClient, 'initialize').mockResolvedValue();
  vi.spyOn(BleClient, 'isEnabled').mockResolvedValue(true);
  vi.spyOn(BleClient, 'connect').mockResolvedValue();
  // The link stands by now, so this failure lands in the inner catch, which disconnects and throws
  // again.
  vi.spyOn(BleClient, 'startNotifications').mockRejectedValue(new Error('No such service'));
  const disconnect = vi.spyOn(BleClient, 'disconnect').mockResolvedValue();
  const connecting = TestBed.inject(BluetoothMeter).connect('a1', { measured: vi.fn(), gone: vi.fn() });
  await expect(connecting).rejects.toThrow('No such service');
  expect(disconnect).toHaveBeenCalledWith('a1');
});
