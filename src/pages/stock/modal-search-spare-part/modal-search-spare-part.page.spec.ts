import { TestBed } from '@angular/core/testing';
import { Navigation } from '../../../providers/navigation/navigation';
import { FakeServer } from '../../../testing/fake-server';
import { renderPage, tap, textOf } from '../../../testing/render-page';
import { ModalSearchSparePartPage } from './modal-search-spare-part.page';

const PARTS = 'GET /tarvo/mobile/api/v1/stock/spare_parts';
const hose = { id: 5, code: 'HY-1', name: 'Hose', specification: 'DN 12', unit: 'pc', bin: 'A-1', quantity: 0, pic: 0 };

describe('ModalSearchSparePartPage', () => {
  let server: FakeServer;
  beforeEach(() => (server = new FakeServer().on(PARTS, { data: { items: [hose, { ...hose, quantity: null }] } })));
  const asked = (number: number) =>
    vi.waitFor(() => {
      expect(server.requests).toHaveLength(number);
      return server.requests[number - 1].query;
    });

  it.each([
    [{}, { stock_code: '', list: '', qty_over_0: '1' }, 'SELECT_A_SPARE_PART'],
    [{ stock_code: 'A#1', list: 'issue' }, { stock_code: 'A_----_1', list: 'issue', qty_over_0: '1' }, 'STOCK: A#1'],
    [{ stock_code: 'M', list: 'receipt' }, { stock_code: 'M', list: 'receipt', qty_over_0: '0' }, 'STOCK: M'],
    [{ stock_code: 'M', list: 'adjustment' }, { stock_code: 'M', list: 'adjustment', qty_over_0: '0' }, 'STOCK: M'],
  ])('opened with %o it asks for %o', async (params, query, title) => {
    const fixture = renderPage(ModalSearchSparePartPage, params);
    expect(await asked(1)).toEqual({ page: '1', q: '', asset_code: '', ...query });
    expect(textOf(fixture)).toContain(title);
    expect(textOf(fixture)).not.toContain('BOM');
  });

  it("narrows the list to an asset's parts when the user says so, also when it is pulled down", async () => {
    const fixture = renderPage(ModalSearchSparePartPage, { asset_code: 'A/B' });
    expect(await asked(1)).toMatchObject({ asset_code: '' });
    tap(fixture, 'BOM', 'ion-segment-button');
    expect(await asked(2)).toMatchObject({ page: '1', asset_code: 'A__--__B' });
    await fixture.componentInstance.spare_parts.refreshList();
    expect(await asked(3)).toMatchObject({ p: '1', asset_code: 'A/B', with_base64: 'true' });
  });

  it('gives the part as the list had it', async () => {
    const close = vi.spyOn(TestBed.inject(Navigation), 'closePage').mockResolvedValue();
    const fixture = renderPage(ModalSearchSparePartPage);
    await vi.waitFor(() => expect(textOf(fixture)).toContain('HY-1 Hose'));
    // None in stock is a quantity, too.
    expect(textOf(fixture).match(/0 pc/g)).toHaveLength(1);
    tap(fixture, 'HY-1');
    const { id, code, name, specification, unit } = hose;
    const pick = { id, code, name, specification, unit, storage_bin: 'A-1', current_quantity: 0 };
    expect(close).toHaveBeenCalledWith(fixture.componentInstance, pick);
  });
});
