import { TestBed } from '@angular/core/testing';
import { IDataScanner, SpeedataScanner } from '../platform/handheld-scanner';
import { DeviceStorage } from './device-storage';
import { QrScannerProvider } from './qr-scanner-provider';

describe('QrScannerProvider', () => {
  it.each([
    ['http://eam.test/asset?site=3&eq_code=WN-12&x=1', 'WN-12'],
    ['http://eam.test/asset?eq_code=A*1', 'A*1'],
    ['http://eam.test/asset?code=WN-12', 'http://eam.test/asset?code=WN-12'],
    ['WN-12*Pump*2019', 'WN-12'],
    ['WN-12', 'WN-12'],
  ])('finds the asset code in %s', (label, code) => {
    expect(TestBed.inject(QrScannerProvider).getAssetCode(label)).toBe(code);
  });

  it('starts an iData handheld once within 3 s, and gives a code to the last screen that asked', async () => {
    const plugin = { start: vi.fn(async () => undefined), stop: vi.fn(async () => undefined) };
    Object.assign(TestBed.inject(IDataScanner), { plugin });
    await TestBed.inject(DeviceStorage).set('flash_scanner', 'idataT1');
    const scanner = TestBed.inject(QrScannerProvider);
    await vi.waitFor(() => expect(scanner.use_flash).toBe('idataT1'));
    vi.useFakeTimers();

    const left = scanner.scan();
    vi.advanceTimersByTime(1000);
    expect((await scanner.scan()).cancelled).toBe(true);
    expect(plugin.start).toHaveBeenCalledTimes(1);

    vi.advanceTimersByTime(2000);
    const shown = scanner.scanText();
    expect((await left).cancelled).toBe(true);
    dispatchEvent(Object.assign(new Event('getqrdata'), { data: ' WN-12\n' }));
    expect(await shown).toBe('WN-12');
    expect(plugin.stop).toHaveBeenCalledTimes(1);
  });

  it('goes back to the camera where there is no Speedata scanner, and gives no text for a failed read', async () => {
    const plugin = { start: vi.fn(async () => undefined), read: vi.fn().mockRejectedValue(new Error('no code')) };
    Object.assign(TestBed.inject(SpeedataScanner), { plugin });
    const scanner = TestBed.inject(QrScannerProvider);
    scanner.use_flash = 'true';
    expect(await scanner.scanText()).toBeUndefined();
    expect(scanner.use_flash).toBe('true');

    plugin.start.mockRejectedValue(new Error('no scanner'));
    expect(await scanner.scanText()).toBeUndefined();
    expect(scanner.use_flash).toBe(false);
  });
});
