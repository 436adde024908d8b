import { FakeServer } from '../../../testing/fake-server';
import { renderPage, textOf } from '../../../testing/render-page';
import { ModalWoTimelinePage } from './modal-wo-timeline.page';

describe('ModalWoTimelinePage', () => {
  const path = 'GET /tarvo/mobile/api/v1/maintenance/work_orders/4/history/';
  const change = (field: string, value: unknown, user: string) => ({ field, value, time: '2026-07-01 08:30:00', user });

  it('tells the way of a work order', async () => {
    const creation = {
      mr_requester: 'Ada',
      mr_request_time: '2026-07-01 08:00:00',
      wo_creator: '',
      wo_creation_time: '0',
    };
    const changes = [change('wo_status', '4', 'Bo'), change('wo_status', 12, 'Cy'), change('wo_name', 4, 'Di')];
    new FakeServer().on(path, { data: { changes, creation } });
    const fixture = renderPage(ModalWoTimelinePage, { id: 4 });
    await vi.waitFor(() => expect(textOf(fixture)).toContain('Di'));
    const cards = [...(fixture.nativeElement as HTMLElement).querySelectorAll('li')];
    expect(cards.map((card) => card.querySelector('h2, ion-badge')?.textContent)).toEqual([
      'MR_P.REQUEST_CREATED',
      '4. ON_HOLD',
      undefined,
      undefined,
    ]);
  });
});
