import { TestBed } from '@angular/core/testing';
import { BasicDataProvider } from '../../providers/records/basic-data-provider';
import { Navigation } from '../../providers/navigation/navigation';
import { QrScannerProvider } from '../../providers/qr-scanner-provider';
import { FakeServer } from '../../testing/fake-server';
import { ChosenPart, SparePartChooser } from './spare-part-chooser';

const hose: ChosenPart = {
  sp_code: 'A/1',
  sp_name: 'Hose',
  sp_specification: 'DN 12',
  sp_storage_bin: 'B-1',
  sp_unit: 'pc',
  sp_current_quantity: 4,
};

describe('SparePartChooser', () => {
  function open() {
    const fixture = TestBed.createComponent(SparePartChooser);
    fixture.componentRef.setInput('line', { ...hose, sp_code: '' });
    fixture.componentRef.setInput('params', { stock_code: 'MAIN', list: 'issue' });
    const chooser = fixture.componentInstance;
    const chosen: ChosenPart[] = [];
    chooser.chosen.subscribe((part) => chosen.push(part));
    let scanned: Promise<ChosenPart | string> | undefined;
    chooser.scanned.subscribe(({ part }) => (scanned = part));
    const scan = async () => {
      scanned = undefined;
      await chooser.scanQRcode();
      return scanned;
    };
    return { chosen, chooser, scan };
  }

  it('looks up a scanned code, and nothing when none was read', async () => {
    const label = vi.spyOn(TestBed.inject(QrScannerProvider), 'scanText').mockResolvedValue('A/1');
    const server = new FakeServer().on('GET /tarvo/mobile/api/v1/stock/spare_parts/A__--__1', {
      data: { item: { ...hose, sp_id: 1 } },
    });
    const { scan } = open();
    expect(await scan()).toEqual(hose);
    label.mockResolvedValue(undefined);
    expect(await scan()).toBeUndefined();
    expect(server.requests).toHaveLength(1);
  });

  it.each([
    ['the server knows no such part', { error: { code: 404 } }, 'NOT_FOUND'],
    ['the part is not for this user', { error: { code: 403, message: 'No right' } }, 'No right'],
    ['the reply holds no part', { data: {} }, 'NOT_FOUND'],
    ['there is no network', () => Promise.reject(new TypeError('Failed to fetch')), 'NO_NETWORK'],
  ])('says why a scan changes nothing: %s', async (_, reply, reason) => {
    vi.spyOn(TestBed.inject(QrScannerProvider), 'scanText').mockResolvedValue('A');
    new FakeServer().on('GET', reply);
    expect(await open().scan()).toBe(reason);
  });

  it.each([
    ['1', 'MAIN', 3],
    ['1', 'CAST', 0],
    ['0', 'CAST', 4],
  ])(
    'with configuration 71 = %s and a part in %s takes %s as what the stock has',
    async (config_71, stock, quantity) => {
      vi.spyOn(TestBed.inject(QrScannerProvider), 'scanText').mockResolvedValue('A');
      vi.spyOn(TestBed.inject(BasicDataProvider), 'config').mockReturnValue(config_71);
      const stocks = [{ location_code: stock, stock_quantity: 3, stock_bin: 'B-1' }];
      new FakeServer().on('GET', { data: { item: hose, stocks } });
      expect(await open().scan()).toMatchObject({ sp_current_quantity: quantity });
    },
  );

  it('offers the parts that the line may have', async () => {
    const { sp_code: code, sp_name: name, sp_specification: specification, sp_unit: unit } = hose;
    const pick = { id: 1, code, name, specification, unit, storage_bin: 'B-1', current_quantity: 4 };
    const modal = vi.spyOn(TestBed.inject(Navigation), 'openModal').mockResolvedValue(pick);
    const { chosen, chooser } = open();
    await chooser.openModalSearchSP();
    expect(modal).toHaveBeenCalledWith('ModalSearchSparePartPage', { stock_code: 'MAIN', list: 'issue' });
    expect(chosen).toEqual([hose]);
  });
});
