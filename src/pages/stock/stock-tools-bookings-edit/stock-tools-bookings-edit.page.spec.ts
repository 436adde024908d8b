import { TestBed } from '@angular/core/testing';
import dayjs from 'dayjs';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { FakeServer } from '../../../testing/fake-server';
import { onPage } from '../../../testing/on-page';
import { StockToolsBookingsEditPage } from './stock-tools-bookings-edit.page';

const BOOKINGS = '/tarvo/api/v1/stock/tools/T1/bookings';
const booking = (tool_booking_id: number, person: number, day: string) => ({
  tool_code: 'T1',
  tool_booking_id,
  tool_booking_employee_id: person,
  tool_booking_start_time: `${day} 08:00:00`,
  tool_booking_end_time: `${day} 12:00:00`,
  employee: `E${person} Somebody`,
});

describe('StockToolsBookingsEditPage', () => {
  let server: FakeServer;
  const alert = vi.fn();
  const report = vi.fn();
  const close = vi.fn();

  beforeEach(() => {
    for (const mock of [alert, report, close]) mock.mockReset();
    const auth = TestBed.inject(AuthProvider);
    auth.preferences.user = { ...auth.preferences.user, id: 9, code: 'E9', name: 'Jo' };
    vi.spyOn(TestBed.inject(DialogProvider), 'stdAlert').mockImplementation(alert);
    vi.spyOn(TestBed.inject(DialogProvider), 'handle_error').mockImplementation(report);
    vi.spyOn(TestBed.inject(Navigation), 'closePage').mockImplementation(close);
    server = new FakeServer();
  });

  const open = (params: object) => onPage(params, () => new StockToolsBookingsEditPage());

  it.each([
    [9, '2999-01-01', true],
    [9, '2020-01-01', false],
    [8, '2999-01-01', false],
  ])('lets %i change the booking of %s: %s', (person, day, can_edit) => {
    expect(open(booking(1, person, day)).can_edit).toBe(can_edit);
  });

  it('sends the wall clock with the offset of its own day, and everything else as it came', async () => {
    const stored = { ...booking(1, 9, '2999-07-01'), extra: 'x' };
    server.on('PUT', {}).on(`GET ${BOOKINGS}`, { data: { items: [stored] } });
    const page = open(stored);
    await page.saveBooking();
    expect(server.seen(`PUT ${BOOKINGS}/1`)[0].body).toMatchObject({
      extra: 'x',
      tool_booking_start_time: dayjs('2999-07-01T08:00:00').format(),
    });
    expect(close).toHaveBeenCalledOnce();
  });

  it('changes only what was typed, and stays open for what is typed meanwhile', async () => {
    const stored = { ...booking(1, 9, '2999-07-01'), tool_booking_remarks: '' };
    const page = open({ ...stored });
    const value = page.item.value;
    value.tool_booking_remarks = 'With its case';
    const theirs = { ...stored, tool_booking_employee_id: 7 };
    server.on(`GET ${BOOKINGS}`, { data: { items: [theirs] } }).on('PUT', () => {
      value.tool_booking_remarks = 'With its case and key';
      return {};
    });
    await page.saveBooking();
    expect(server.seen('PUT /1')[0].body).toMatchObject({
      ...{ tool_booking_employee_id: 7, tool_booking_remarks: 'With its case' },
    });
    expect([page.item.changed, close.mock.calls.length]).toEqual([true, 0]);
    // The row below shows what the server has.
    expect(page.handBack()).toMatchObject({ id: 1, booking: { tool_booking_remarks: 'With its case' } });
  });

  it.each([
    ['an HTTP error', () => new Response('{"message":"overlap"}', { status: 409 })],
    ['a refusal', { error: { code: 409, message: 'overlap' } }],
  ])('names the booking in the way, which may stand on a later page (%s)', async (_, answer) => {
    const others = Array.from({ length: 15 }, (_, at) => booking(20 + at, 8, '2999-03-01'));
    server.on('POST', answer).on(`GET ${BOOKINGS}`, ({ query }: { query: { p: string } }) => ({
      data: { items: query.p === '1' ? others : [booking(3, 7, '2999-07-01')] },
    }));
    const page = open({ tool_code: 'T1' });
    expect(page.isValid).toBe(false);
    page.item.value.tool_booking_start_time = '2999-07-01T11:00:00';
    page.item.value.tool_booking_end_time = '2999-07-01T13:00:00';
    await page.saveBooking();
    expect(alert.mock.calls[0][1]).toMatch(/^TOOL_P.BOOKING_OVERLAP\n\nE7 Somebody\n/);
    expect([close.mock.calls.length, page.item.changed]).toEqual([0, true]);
  });

  it('closes once the booking is deleted, also when the answer was lost', async () => {
    vi.spyOn(TestBed.inject(DialogProvider), 'stdConfirm').mockResolvedValue(true);
    const items = [booking(3, 9, '2999-07-01')];
    server
      .on(`GET ${BOOKINGS}`, () => ({ data: { items } }))
      .on('DELETE', () => {
        items.pop();
        return Promise.reject(new TypeError('Failed to fetch'));
      });
    await open(items[0]).deleteBooking();
    expect([report.mock.calls.length, close.mock.calls.length]).toEqual([0, 1]);
  });

  it('finds its own booking when the first answer was lost, and corrects it', async () => {
    server.on(`GET ${BOOKINGS}`, { data: { items: [] } });
    server.on('POST', () => Promise.reject(new TypeError('Failed to fetch')));
    const page = open({ tool_code: 'T1' });
    page.item.value.tool_booking_start_time = '2999-07-01T08:00:00';
    page.item.value.tool_booking_end_time = '2999-07-01T12:00:00';
    await page.saveBooking();
    expect([report.mock.calls.length, close.mock.calls.length]).toEqual([1, 0]);
    server
      .on('POST', { error: { code: 409, message: 'overlap' } })
      .on(`GET ${BOOKINGS}`, { data: { items: [booking(3, 9, '2999-07-01')] } })
      .on(`PUT ${BOOKINGS}/3`, {});
    page.item.value.tool_booking_remarks = 'With its case';
    await page.saveBooking();
    expect([alert.mock.calls.length, close.mock.calls.length]).toEqual([0, 1]);
    expect(server.seen('PUT /3')[0].body).toMatchObject({ tool_booking_id: 3, tool_booking_remarks: 'With its case' });
  });
});
