import { TestBed } from '@angular/core/testing';
import dayjs from 'dayjs';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { FakeServer } from '../../../testing/fake-server';
import { onPage } from '../../../testing/on-page';
import { EngMpPage } from './eng-mp.page';

const PLAN = '/tarvo/mobile/api/v1/engineering/mp/A%2F1';
const NO_TIME = '0000-00-00 00:00:00';
const wo = (id: number) => ({ id, name: 'Inspection', status: 3, time: NO_TIME });
const bundle = (...wos: object[]) => ({ data: { mp: { mp_name: 'Inspection', mp_next_date: NO_TIME }, wos } });

describe('EngMpPage', () => {
  let server: FakeServer;
  let page: EngMpPage;
  const report = vi.fn();
  const toast = vi.fn();

  beforeEach(async () => {
    report.mockReset();
    toast.mockReset();
    vi.spyOn(TestBed.inject(DialogProvider), 'presentToast').mockImplementation(toast);
    vi.spyOn(TestBed.inject(DialogProvider), 'handle_error').mockImplementation(report);
    vi.spyOn(TestBed.inject(Navigation), 'openModal').mockResolvedValue({ value: '' } as never);
    server = new FakeServer().on(`GET ${PLAN}`, bundle(wo(1)));
    page = onPage({ code: 'A/1' }, () => new EngMpPage());
    await vi.waitFor(() => expect(page.record.value).toBeDefined());
  });

  const release = () => page.releaseMP();

  it('makes one work order of two taps, and shows it', async () => {
    server.on(`POST ${PLAN}/release/`, () => {
      server.on(`GET ${PLAN}`, bundle(wo(1), wo(7)));
      return { data: { wo_id: 7, mp_next_date: '2027-01-01 07:00:00' } };
    });
    await Promise.all([release(), release()]);
    expect(server.seen('POST /release').map(({ body }) => body)).toEqual([{ mp_next_date: '' }]);
    expect([page.wos.map(({ id }) => id), page.shownGroup]).toEqual([[1, 7], 'wos']);
    expect(toast).toHaveBeenCalledExactlyOnceWith('WORK_ORDER_NO_CREATED');
  });

  it('adds nothing when the server refuses', async () => {
    server.on('POST', { error: { code: 403, message: 'No' } });
    await release();
    expect([page.wos.length, page.shownGroup, report.mock.calls.length]).toEqual([1, undefined, 1]);
  });

  it('releases nothing while there is a work order that the user has not seen: a colleague’s, or a lost one', async () => {
    const say = vi.spyOn(TestBed.inject(DialogProvider), 'stdAlert').mockResolvedValue(true);
    server.on('POST', () => Promise.reject(new TypeError('Failed to fetch')));
    await release();
    server.on(`GET ${PLAN}`, bundle(wo(1), wo(7)));
    await release();
    expect([page.wos.length, toast.mock.calls, server.seen('POST /release').length]).toEqual([2, [], 1]);
    expect(say).toHaveBeenCalledExactlyOnceWith('ALERT', 'CHANGED_MEANWHILE', 'CLOSE');
    server.on('POST', () => {
      server.on(`GET ${PLAN}`, bundle(wo(1), wo(7), wo(8)));
      throw new TypeError('Failed to fetch');
    });
    await release();
    expect([toast.mock.calls.length, page.shownGroup, server.seen('POST /release').length]).toEqual([1, 'wos', 2]);
  });

  it('takes no work order for its own that a colleague has released while the request got lost', async () => {
    const value = dayjs('2027-01-19 07:00:00').format();
    vi.spyOn(TestBed.inject(Navigation), 'openModal').mockResolvedValue({ value } as never);
    const others = { ...wo(7), time: '2027-09-01 08:00:00' };
    const own = { ...wo(8), time: '2027-01-19 07:00:00' };
    const lose = (...wos: object[]) =>
      server.on('POST', () => {
        server.on(`GET ${PLAN}`, bundle(...wos));
        throw new TypeError('Failed to fetch');
      });
    lose(wo(1), others);
    await release();
    expect(toast).toHaveBeenCalledExactlyOnceWith('NO_NETWORK');
    lose(wo(1), others, { ...wo(9), time: others.time }, own);
    const text = vi.spyOn(TestBed.inject(DialogProvider), 'text');
    await release();
    expect(text).toHaveBeenCalledWith('WORK_ORDER_NO_CREATED', { id: '8' });
  });
});
