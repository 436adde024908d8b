import { TestBed } from '@angular/core/testing';
import type { Freefield } from '../../providers/records/basic-data';
import { Navigation } from '../../providers/navigation/navigation';
import { QrScannerProvider } from '../../providers/qr-scanner-provider';
import { FreefieldInput, ValuePick } from './freefield-input';

describe('FreefieldInput', () => {
  const ask = (type: Freefield['type'], value = '') =>
    TestBed.inject(FreefieldInput).ask({ name: 'ff', description: 'Field', type }, value, 'parent');

  it.each<[Freefield['type'], unknown, string]>([
    ['select', 'Early', 'Early'],
    ['multiple', ['a', 'b'], 'a,b'],
    ['multiple', [], ''],
    ['cascade', 'Room 1', 'Room 1'],
    ['time', '05:00', '05:00'],
    ['date', '2026-07-01T08:30:00+02:00', '2026-07-01'],
    ['datetime', '2026-07-01T08:30:00+02:00', '2026-07-01 08:30'],
    ['datetime', '', ''],
  ])('makes a text of the %s %o', async (type, value, text) => {
    const modal = vi.spyOn(TestBed.inject(Navigation), 'openModal').mockResolvedValue({ value } as ValuePick);
    expect(await ask(type)).toBe(text);
    modal.mockResolvedValue(undefined);
    expect(await ask(type, 'old')).toBeUndefined();
  });

  it('scans the code of a label', async () => {
    const scan = vi.spyOn(TestBed.inject(QrScannerProvider), 'scanText').mockResolvedValue('?eq_code=PU-1&x=2');
    expect(await ask('scan')).toBe('PU-1');
    scan.mockResolvedValue(undefined);
    expect(await ask('scan')).toBeUndefined();
  });
});
