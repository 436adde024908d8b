import { TestBed } from '@angular/core/testing';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { FakeServer } from '../../../testing/fake-server';
import { renderPage } from '../../../testing/render-page';
import { SpecialPage_1Page } from './special-page-1.page';

const PATH = 'POST /tarvo/api/v1/admin/employee_temperature';

it('records one employee after the other and keeps what was not saved', async () => {
  const server = new FakeServer().on(PATH, { data: { tp_result: 'ok' } });
  const dialogs = TestBed.inject(DialogProvider);
  const alert = vi.spyOn(dialogs, 'stdAlert').mockResolvedValue(true);
  const confirm = vi.spyOn(dialogs, 'stdConfirm').mockResolvedValue(true);
  const failed = vi.spyOn(dialogs, 'handle_error').mockReturnValue();
  const close = vi.spyOn(TestBed.inject(Navigation), 'closePage').mockResolvedValue();
  const page = renderPage(SpecialPage_1Page).componentInstance;
  const save = (employee_temperature: number) => {
    page.item = { employee_name: 'Li', employee_temperature };
    return page.saveTemperature();
  };

  await save(35.9);
  expect(alert).toHaveBeenLastCalledWith('ALERT', '体温输入过低', 'OK');
  expect(server.requests).toHaveLength(0);

  await save(36);
  expect(server.requests[0].body).toEqual({ employee_name: 'Li', employee_temperature: 36 });
  expect(page.item).toEqual({ employee_name: '', employee_temperature: null });

  for (const answer of [{}, { error: { code: 500 } }]) {
    server.on(PATH, answer);
    await save(37);
    expect(page.item.employee_name).toBe('Li');
  }
  expect([failed.mock.calls.length, confirm.mock.calls.length]).toEqual([2, 1]);

  confirm.mockResolvedValue(false);
  server.on(PATH, { data: { tp_result: 'high', tp_message: 'See a doctor' } });
  await save(39);
  expect(alert).toHaveBeenLastCalledWith('ALERT', 'See a doctor', 'OK');
  expect(close).toHaveBeenCalledWith(page);
});
