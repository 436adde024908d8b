import { TestBed } from '@angular/core/testing';
import { QrScannerProvider } from '../../../providers/qr-scanner-provider';
import { ServiceUrlProvider } from '../../../providers/server/service-url-provider';
import { FakeServer } from '../../../testing/fake-server';
import { onPage } from '../../../testing/on-page';
import { WoHistorySearchPage } from './wo-history-search.page';

describe('WoHistorySearchPage', () => {
  it('sends text, filter and family with every page, and asks for a first page once a minute', async () => {
    const items = Array.from({ length: 15 }, (_, id) => ({ id, name: '', status: 8, time: '', asset: '' }));
    const fake = new FakeServer().on('GET /tarvo/mobile/api/v1/maintenance/history', { data: { items } });
    TestBed.inject(ServiceUrlProvider).purl = 'http://plant.test';
    vi.spyOn(TestBed.inject(QrScannerProvider), 'scanText').mockResolvedValue(' A&1 ');
    const search = onPage({}, () => new WoHistorySearchPage());
    search.filters = { types: ['REP', 'PM'], priorities: [], specialities: [], status: [8] };
    search.type_type = 'PREV';
    await search.scanQRcode();
    await search.wos.initializeList();
    await search.wos.infiniteList();
    const query = { q: 'A&1', types: 'REP,PM', priorities: '', specialities: '', status: '8', type_type: 'PREV' };
    expect(fake.requests.map((request) => request.query)).toEqual([
      { p: '1', ...query },
      { page: '2', ...query },
    ]);
    await search.wos.refreshList();
    expect(fake.requests).toHaveLength(3);
  });
});
