import { TestBed } from '@angular/core/testing';
import { Navigation } from '../../../providers/navigation/navigation';
import { OpenPage } from '../../../providers/navigation/open-page';
import { FakeServer } from '../../../testing/fake-server';
import { renderPage } from '../../../testing/render-page';
import { StockSparePartsListPage } from './stock-spare-parts-list.page';

const PARTS = 'GET /tarvo/mobile/api/v1/stock/spare_parts';
const found = (...codes: string[]) => ({ data: { items: codes.map((code) => ({ code, name: 'Hose' })) } });

describe('StockSparePartsListPage', () => {
  function open() {
    const server = new FakeServer().on(PARTS, found('HY-1', 'HY-10'));
    const navigation = TestBed.inject(Navigation);
    const push = vi.spyOn(navigation, 'push').mockResolvedValue();
    const fixture = renderPage(StockSparePartsListPage);
    const top = vi.spyOn(navigation, 'top', 'get').mockReturnValue(fixture.debugElement.injector.get(OpenPage));
    return { server, push, top, page: fixture.componentInstance };
  }

  it('opens the scanned part at once, each time, and only that very one', async () => {
    const { push, top, page } = open();
    await page.findScanned('HY-1');
    await page.findScanned('HY-1');
    expect(push.mock.calls).toEqual([
      ['StockSparePartsPage', { sp_code: 'HY-1' }],
      ['StockSparePartsPage', { sp_code: 'HY-1' }],
    ]);
    await page.findScanned('hy-1');
    await page.spare_parts.search('HY-1');
    top.mockReturnValue(undefined);
    await page.findScanned('HY-1');
    expect(push).toHaveBeenCalledTimes(2);
  });

  it('opens it after the network is back', async () => {
    const { server, push, page } = open();
    server.on(PARTS, () => Promise.reject(new TypeError('Failed to fetch')));
    await page.findScanned('HY-1');
    expect(page.spare_parts.offLine).toBe(true);
    server.on(PARTS, found('HY-1'));
    await page.spare_parts.initializeList();
    expect(push).toHaveBeenCalledOnce();
  });

  it('forgets a scan that the server has refused', async () => {
    const { server, push, page } = open();
    server.on(PARTS, { error: { code: 500, message: 'No' } });
    await page.findScanned('HY-10');
    server.on(PARTS, found('HY-1'));
    await page.spare_parts.search('HY-1');
    expect(push).not.toHaveBeenCalled();
  });

  it('searches for nothing new when only a blank was typed', async () => {
    const { server, page } = open();
    await page.spare_parts.search('HY');
    const { length } = server.requests;
    await page.spare_parts.search('HY ');
    expect(server.requests).toHaveLength(length);
    await page.spare_parts.search('');
    expect(page.spare_parts.myInput).toBe('');
  });
});
