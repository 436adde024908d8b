import { Component, Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { AuthProvider } from '../../providers/session/auth-provider';
import { BasicDataProvider } from '../../providers/records/basic-data-provider';
import { DialogProvider } from '../../providers/dialog-provider';
import { Navigation } from '../../providers/navigation/navigation';
import { FakeServer } from '../../testing/fake-server';
import { renderPage } from '../../testing/render-page';
import { MOVEMENT_PARTS, ToolMovementForm } from './tool-movement';

const TOOL = '/tarvo/mobile/api/v1/stock/tools/T%2F1';
const jo = { id: 9, code: 'E9', name: 'Jo' };
const ann = { id: 8, code: 'E8', name: 'Ann' };
const refusal = () => new Response('{"error":{"code":409,"message":"Already issued"}}', { status: 409 });

@Component({ selector: 'issue-test', imports: [MOVEMENT_PARTS], templateUrl: './tool-movement.html' })
class Issue extends ToolMovementForm {
  readonly nature = 0;
}

@Component({ selector: 'return-test', imports: [MOVEMENT_PARTS], templateUrl: './tool-movement.html' })
class Return extends ToolMovementForm {
  readonly nature = 1;
}

describe('The movement of a tool', () => {
  const alert = vi.fn();
  const report = vi.fn();
  const close = vi.fn();

  async function open(page: Type<ToolMovementForm>, config: Record<number, string>) {
    for (const mock of [alert, report, close]) mock.mockReset();
    const auth = TestBed.inject(AuthProvider);
    auth.preferences.user = { ...auth.preferences.user, ...jo };
    vi.spyOn(TestBed.inject(BasicDataProvider), 'config').mockImplementation((id) => config[id] ?? '');
    vi.spyOn(TestBed.inject(DialogProvider), 'stdAlert').mockImplementation(alert);
    vi.spyOn(TestBed.inject(DialogProvider), 'handle_error').mockImplementation(report);
    const navigation = TestBed.inject(Navigation);
    vi.spyOn(navigation, 'closePage').mockImplementation(close);
    vi.spyOn(navigation, 'openModal').mockImplementation(
      async (name) => (name === 'ModalSearchWoPage' ? { id: 4, name: 'Pump' } : ann) as never,
    );
    const fixture = renderPage(page, { tool: { code: 'T/1' } });
    await fixture.whenStable();
    return fixture.componentInstance;
  }

  it.each([
    [{}, '', 'E8', false],
    [{ 40: '1' }, 'E9', 'E8', false],
    [{ 40: '2' }, 'E9', 'E9', false],
    [{ 84: '0' }, '', 'E8', true],
  ])('asks for what the site wants: %o', async (config, proposed, chosen, isValid) => {
    const page = await open(Issue, config);
    expect(page.employee.code).toBe(proposed);
    await page.openModalSearchEmp();
    expect([page.employee.code, page.isValid]).toEqual([chosen, isValid]);
  });

  it('hands back what the server has taken', async () => {
    const server = new FakeServer().on('POST', { data: {} });
    const page = await open(Issue, {});
    await page.openModalSearchEmp();
    await page.openModalSearchWO();
    page.movement.value.time = '2027-07-01T08:30:00.000';
    await Promise.all([page.saveMovement(), page.saveMovement()]);
    expect(server.seen(`POST ${TOOL}/movements`).map(({ body }) => body)).toEqual([
      {
        ...{ employee_id: 8, employee_code: 'E8', employee_name: 'Ann', wo_id: 4 },
        ...{ time: '2027-07-01T08:30:00.000', quantity: 1, remarks: '', nature: 0 },
      },
    ]);
    const moved = { nature: 0, employee: 'E8 Ann', time: '2027-07-01 08:30:00', wo_id: 4, wo_status: 0 };
    expect(close.mock.calls).toEqual([[page, expect.objectContaining(moved)]]);
  });

  it('tells that the tool is already back, but not when the refusal means the very return whose answer was lost', async () => {
    const server = new FakeServer().on('POST', refusal).on(`GET ${TOOL}`, { data: { item: {} } });
    const page = await open(Return, { 40: '1' });
    await page.saveMovement();
    expect(alert.mock.calls).toEqual([['ALERT', 'TOOL_P.TOOL_IS_RETURNED', 'OK']]);

    server.on('POST', () => Promise.reject(new TypeError('Failed to fetch')));
    await page.saveMovement();
    expect([report.mock.calls.length, close.mock.calls.length]).toEqual([1, 0]);
    const time = `${page.movement.value.time.slice(0, 19).replace('T', ' ')}`;
    server.on('POST', refusal).on(`GET ${TOOL}`, { data: { item: {}, movement: { nature: '1', time } } });
    await page.saveMovement();
    expect([alert.mock.calls.length, close.mock.calls.length]).toEqual([1, 1]);
  });

  it('shows the movement as it arrived when something was changed after a lost answer', async () => {
    const gone = () => Promise.reject(new TypeError('Failed to fetch'));
    const server = new FakeServer().on(`GET ${TOOL}`, { data: { item: {} } }).on('POST', () => {
      server.on(`GET ${TOOL}`, gone);
      return gone();
    });
    const page = await open(Return, { 40: '1' });
    await page.saveMovement();
    const time = `${page.movement.value.time.slice(0, 19).replace('T', ' ')}`;
    const arrived = { nature: '1', time, employee: 'E9 Jo' };
    server.on(`GET ${TOOL}`, { data: { item: {}, movement: arrived } });
    page.movement.value.remarks = 'Blunt';
    await page.saveMovement();
    expect([server.seen('POST /movements').length, alert.mock.calls]).toEqual([
      1,
      [['ALERT', 'TOOL_P.TOOL_IS_RETURNED', 'OK']],
    ]);
    expect(close.mock.calls).toEqual([[page, arrived]]);
  });
});
