import { TestBed } from '@angular/core/testing';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { ServiceUrlProvider } from '../../../providers/server/service-url-provider';
import { FakeServer, SeenRequest } from '../../../testing/fake-server';
import { onPage } from '../../../testing/on-page';
import { renderPage, tap, textOf } from '../../../testing/render-page';
import type { WorkOrderHandBack } from '../lists/work-order-list-item';
import { WoListPage } from './wo-list.page';

const LIST = 'GET /tarvo/mobile/api/v1/maintenance/work_orders';
const row = (id: number) => ({ id, name: `Job ${id}`, status: 6, time: '', asset: '' });
const reply = (...ids: number[]) => ({ data: { items: ids.map(row), indicators: { all: ids.length } } });

describe('WoListPage', () => {
  let fake: FakeServer;

  beforeEach(() => {
    fake = new FakeServer().on(LIST, reply(1, 2, 3));
    TestBed.inject(ServiceUrlProvider).purl = 'http://plant.test';
  });

  async function opened(page: string) {
    const list = onPage({ page }, () => new WoListPage());
    list.ionViewWillEnter();
    await vi.waitFor(() => expect(list.wos.showSpinner).toBe(false));
    return list;
  }

  const ids = ({ wos }: WoListPage) => wos.rows.map(({ id }) => id);

  it('asks for the counters on a first load alone, and remembers how the list was left', async () => {
    const list = await opened('all');
    list.segment_model = 'later';
    list.type_type = 'PREV';
    await list.wos.search('a&b');
    await list.wos.refreshList();
    expect(fake.requests.map(({ query }) => query['get_indicators'])).toEqual(['1', '1', undefined]);
    expect(fake.requests[1].query).toEqual({
      ...{ p: '1', q: 'a&b', get_indicators: '1', types: '', priorities: '', specialities: '', status: '' },
      ...{ page_type: 'all', list_type: 'later', not_allocated: '0', only_resp: '', type_type: 'PREV' },
    });
    const next = await opened('execute');
    expect([next.segment_model, next.type_type]).toEqual(['later', 'PREV']);
  });

  it('asks for the counters again after a pull on the offline card', async () => {
    fake.on(LIST, () => Promise.reject(new TypeError('Failed to fetch')));
    const list = await opened('all');
    await list.wos.refreshList();
    fake.on(LIST, reply(1));
    await list.wos.initializeList();
    expect(list.indicators).toEqual({ all: 1 });
  });

  it('says that a filter of another list hides the rows, and takes it back when asked', async () => {
    const { filters } = TestBed.inject(AuthProvider).getPreferences();
    filters.types = ['BD'];
    fake.on(LIST, ({ query }: SeenRequest) => (query['types'] ? reply() : reply(1)));
    const fixture = renderPage(WoListPage, { page: 'execute' });
    fixture.componentInstance.ionViewWillEnter();
    await vi.waitFor(() => expect(textOf(fixture)).toContain('NO_RESULT_FOR_THIS_SEARCH'));
    tap(fixture, 'SHOW_ALL', 'ion-button');
    await vi.waitFor(() => expect(textOf(fixture)).toContain('Job 1'));

    fake.on(LIST, reply());
    await fixture.componentInstance.wos.refreshList();
    expect(textOf(fixture)).toContain('NO_ENTRIES');
  });

  it('shows rows and counters of the newest search, whatever answers last', async () => {
    const list = await opened('all');
    let answerLate: (value: unknown) => void = () => undefined;
    fake.on(LIST, ({ query }: SeenRequest) =>
      query['q'] === 'old' ? new Promise((resolve) => (answerLate = resolve)) : reply(7),
    );
    const old = list.wos.search('old');
    await vi.waitFor(() => expect(fake.requests).toHaveLength(2));
    await list.wos.search('new');
    answerLate(reply(8, 9));
    await old;
    expect([ids(list), list.indicators]).toEqual([[7], { all: 1 }]);
  });

  it('takes a hand-back without a request, and loads when the work order is not in the list', async () => {
    const list = await opened('all');
    const back = (status: number): WorkOrderHandBack => ({ kind: 'wo', id: 2, status });
    const takeHandBack = vi.spyOn(TestBed.inject(Navigation), 'takeHandBack');
    takeHandBack.mockReturnValueOnce(back(8));
    list.ionViewWillEnter();
    list.ionViewWillEnter();
    expect([ids(list), fake.requests.length]).toEqual([[1, 3], 1]);
    takeHandBack.mockReturnValueOnce(back(5));
    list.ionViewWillEnter();
    await vi.waitFor(() => expect(ids(list)).toEqual([1, 2, 3]));
  });

  it('confirms the ticked work orders one by one, and keeps ticked what is refused', async () => {
    TestBed.inject(AuthProvider).preferences.user.site_id = '00001';
    const answer = { wo_confirmation: '3', wo_feedback: undefined };
    vi.spyOn(TestBed.inject(Navigation), 'openModal').mockResolvedValue(answer);
    const handle_error = vi.spyOn(TestBed.inject(DialogProvider), 'handle_error').mockReturnValue();
    const alert = vi.spyOn(TestBed.inject(DialogProvider), 'stdAlert').mockResolvedValue(true);
    // A colleague has just confirmed the third.
    const stored = new Map([['3', 7]]);
    const take = ({ path }: SeenRequest) => (stored.set(path.at(-1)!, 7), {});
    fake.on('GET /tarvo/mobile/api/v1/maintenance/work_orders/', ({ path }: SeenRequest) => ({
      wo: { wo_status: stored.get(path.at(-1)!) ?? 6 },
    }));
    fake.on('PATCH', take).on('PATCH /tarvo/api/v1/maintenance/work_orders/2', { error: { code: 409, message: 'No' } });
    const list = await opened('confirm');
    list.batch.switchConfirm();
    for (const wo of list.wos.rows) list.openWorkOrder(wo);
    list.openConfirm();
    await vi.waitFor(() => expect(list.wos.rows.map(({ status }) => status)).toEqual([7, 6, 7]));
    await vi.waitFor(() => expect(handle_error).toHaveBeenCalledTimes(1));
    expect([...list.batch.wo_to_confirm]).toEqual([2]);
    expect([alert.mock.lastCall?.[1], fake.seen('PATCH /work_orders/3')]).toEqual(['CHANGED_MEANWHILE', []]);
    expect(fake.seen('PATCH /work_orders/1')[0].body).toEqual({ field: 'wo_confirmation', wo_confirmation: '3' });
    await list.wos.search('');
    expect(list.batch.wo_to_confirm.size).toBe(0);
  });
});
