import { TestBed } from '@angular/core/testing';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { FakeServer } from '../../../testing/fake-server';
import { renderPage, textOf } from '../../../testing/render-page';
import { StockSparePartsCreatePage } from './stock-spare-parts-create.page';

const PARTS = '/tarvo/mobile/api/v1/stock/spare_parts/';

describe('StockSparePartsCreatePage', () => {
  let server: FakeServer;
  let ask: ReturnType<typeof vi.spyOn>;

  function open(params: object = {}) {
    const fixture = renderPage(StockSparePartsCreatePage, params);
    return { fixture, page: fixture.componentInstance };
  }

  beforeEach(() => {
    server = new FakeServer();
    const dialogCtrl = TestBed.inject(DialogProvider);
    vi.spyOn(dialogCtrl, 'stdAlert').mockResolvedValue(true);
    vi.spyOn(dialogCtrl, 'presentToast').mockResolvedValue();
    ask = vi.spyOn(dialogCtrl, 'confirmLeave').mockResolvedValue(false);
  });

  it('goes on as the form of the part that it has made, with what was typed meanwhile', async () => {
    const { fixture, page } = open();
    page.sp.value.sp_name = 'Hose';
    await page.saveSP();
    expect(server.requests).toEqual([]);
    page.setStock({ id: 3, code: 'MAIN', name: 'Main store' });

    server.on(`POST ${PARTS}`, () => {
      page.sp.value.sp_unit = 'pc';
      return { data: { id: 9, code: 'SP-9' } };
    });
    await page.saveSP();
    expect(server.seen('POST /')[0].body).toEqual({
      ...{ sp_code: '', sp_name: 'Hose', sp_specification: '', sp_unit: '', sp_description: '' },
      ...{ sp_minimum_quantity: null, sp_maximum_quantity: null, sp_location_id: 3 },
    });
    expect(textOf(fixture)).toContain('SPARE_PART SP-9');
    expect(page.sp.value.sp_unit).toBe('pc');
    expect(await page.canLeave('back')).toBe(false);
    page.sp.value.sp_unit = '';
    expect(await page.canLeave('back')).toBe(true);
    expect(ask).toHaveBeenCalledOnce();
  });

  it("closes when the server has taken it, and leaves the view's own record alone", async () => {
    const close = vi.spyOn(TestBed.inject(Navigation), 'closePage').mockResolvedValue();
    const sp = { sp_id: 9, sp_code: 'A/B#1', sp_name: 'Hose', sp_location_id: 3, base64: 'x' };
    const { page } = open({ sp, attachments: [] });
    page.sp.value.sp_name = 'Long hose';
    server.on('GET', { data: { item: { ...sp, sp_minimum_quantity: 77 } } });
    server.on(`PUT ${PARTS}`, { error: { code: 403, message: 'No' } });
    await page.saveSP();
    expect(close).not.toHaveBeenCalled();

    server.on(`PUT ${PARTS}A__--__B_----_1`, { data: {} });
    await page.saveSP();
    expect(sp.sp_name).toBe('Hose');
    // Somebody else has changed the minimum in the meantime.
    expect(server.seen('PUT /').at(-1)?.body).toMatchObject({ sp_name: 'Long hose', sp_minimum_quantity: 77 });
    expect(close).toHaveBeenCalledOnce();
  });
});
