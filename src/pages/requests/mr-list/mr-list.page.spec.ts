import { TestBed } from '@angular/core/testing';
import { Navigation } from '../../../providers/navigation/navigation';
import { FakeServer } from '../../../testing/fake-server';
import { renderPage, textOf } from '../../../testing/render-page';
import { RequestHandBack, REQUESTS } from '../request';
import { MrListPage } from './mr-list.page';

const row = { id: 7, name: 'Squeals', status: 0, time: '2026-07-01 08:30:00', asset_code: 'P', asset_name: 'Pump' };

describe('MrListPage', () => {
  it('asks for a view, a status and a text, and follows the request that was open above it', async () => {
    const server = new FakeServer().on(`GET ${REQUESTS}`, { data: { items: [row, { ...row, id: 8, wo_status: 6 }] } });
    const fixture = renderPage(MrListPage, { page: 'to_val' });
    const page = fixture.componentInstance;
    const takeHandBack = vi.spyOn(TestBed.inject(Navigation), 'takeHandBack').mockReturnValue(undefined);
    page.segment_model = '6';
    await page.requests.search('a&b');
    const query = { p: '1', page_type: 'to_val', q: 'a&b', with_base64: '', mr_status: '6' };
    expect(server.requests[0].query).toEqual(query);
    expect(textOf(fixture).split('WO_FINISHED_TO_BE_CONFIRMED')).toHaveLength(2);

    const declined: RequestHandBack = { kind: 'mr', id: 7, name: 'Squeals a lot', status: 9 };
    takeHandBack.mockReturnValue(declined);
    page.ionViewWillEnter();
    expect(textOf(fixture)).toContain('7 Squeals a lot');
    expect(textOf(fixture)).toContain('9. DECLINED');
    takeHandBack.mockReturnValue(undefined);
    page.ionViewWillEnter();
    expect(server.requests).toHaveLength(1);
    takeHandBack.mockReturnValue({ kind: 'mr', id: 99 });
    page.ionViewWillEnter();
    await vi.waitFor(() => expect(server.requests).toHaveLength(2));
  });
});
