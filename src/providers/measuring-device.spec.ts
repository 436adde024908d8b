import { TestBed } from '@angular/core/testing';
import { BluetoothMeter, MeterListener } from '../platform/bluetooth-meter';
import { DialogProvider } from './dialog-provider';
import { MeasuringDevice } from './measuring-device';

describe('MeasuringDevice', () => {
  const meter = { find: vi.fn(), connect: vi.fn(), disconnect: vi.fn() };
  let device: MeasuringDevice;
  let toast: ReturnType<typeof vi.spyOn>;

  beforeEach(() => {
    vi.resetAllMocks();
    TestBed.configureTestingModule({ providers: [{ provide: BluetoothMeter, useValue: meter }] });
    device = TestBed.inject(MeasuringDevice);
    toast = vi.spyOn(TestBed.inject(DialogProvider), 'presentToast').mockResolvedValue();
    meter.find.mockResolvedValue({ address: 'a1', name: 'ZC1000 7' });
  });

  it('finds the number in whatever the device writes', async () => {
    const readings: number[] = [];
    device.readings.subscribe((reading) => readings.push(reading));
    await device.connect();
    const [, listener] = meter.connect.mock.calls[0] as [string, MeterListener];
    for (const text of ['-12.5 C', '3,2 m/s2', 'Err', ' 7']) listener.measured(text);
    expect(readings).toEqual([-12.5, 3.2, 7]);
  });

  it('knows a device that was out of reach, and forgets one that does not answer', async () => {
    await device.connect();
    (meter.connect.mock.calls[0] as [string, MeterListener])[1].gone();
    expect(device.connected).toBe(false);
    meter.connect.mockRejectedValueOnce(new Error('Connection timeout'));
    await device.connect();
    expect(meter.find).toHaveBeenCalledTimes(1);
    expect(toast).toHaveBeenLastCalledWith('NO_BLUETOOTH_DEVICE_FOUND');
    expect(device.connecting).toBe(false);
    await device.connect();
    expect(meter.find).toHaveBeenCalledTimes(2);
    expect(device.connected).toBe(true);
  });
});
