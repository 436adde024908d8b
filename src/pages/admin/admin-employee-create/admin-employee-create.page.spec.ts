import { TestBed } from '@angular/core/testing';
import { DialogProvider } from '../../../providers/dialog-provider';
import { settings } from '../../../settings';
import { FakeServer } from '../../../testing/fake-server';
import { renderPage, textOf } from '../../../testing/render-page';
import { AdminEmployeeCreatePage } from './admin-employee-create.page';

const ACCOUNT = {
  ...{ employee_id: 7, employee_code: 'A/1', employee_name: 'Ana', employee_phone: '', employee_email: 'a@b.test' },
  ...{ user_login_attempts: 11, item_id: 7, site: 'kept' },
};

async function open(server: FakeServer, changes = {}) {
  server.on('GET /tarvo/mobile/api/v1/admin/employees/A%2F1', { data: { item: { ...ACCOUNT, ...changes } } });
  const fixture = renderPage(AdminEmployeeCreatePage, { code: 'A/1' });
  expect(textOf(fixture)).not.toContain('RESET_PASSWORD');
  await vi.waitFor(() => expect(textOf(fixture)).toContain('a@b.test'));
  return fixture;
}

it('offers only what the account needs and allows', async () => {
  const locked = textOf(await open(new FakeServer()));
  expect(locked).toContain('UNLOCK_ACCOUNT');
  expect(locked).toContain('TAKE_PICTURE_EMPLOYEE');
  const outsider = textOf(await open(new FakeServer(), { user_login_attempts: 10, item_id: '' }));
  expect(outsider).not.toMatch(/UNLOCK_ACCOUNT|RESET_PASSWORD|TAKE_PICTURE_EMPLOYEE/);
});

it('offers to unlock an account until the server has done so', async () => {
  const server = new FakeServer();
  const fixture = await open(server);
  const path = 'PATCH /tarvo/api/v1/admin/employees/A%2F1';
  vi.spyOn(TestBed.inject(DialogProvider), 'handle_error').mockReturnValue();
  server.on(path, { error: { code: 500 } });
  await fixture.componentInstance.unlockUser();
  expect(textOf(fixture)).toContain('UNLOCK_ACCOUNT');
  server.on(path, { data: {} });
  await fixture.componentInstance.unlockUser();
  expect(textOf(fixture)).not.toContain('UNLOCK_ACCOUNT');
});

it('resets the password after a question and shows each new one', async () => {
  const server = new FakeServer();
  const fixture = await open(server);
  const dialogs = TestBed.inject(DialogProvider);
  const confirm = vi.spyOn(dialogs, 'stdConfirm').mockResolvedValueOnce(false).mockResolvedValue(true);
  const alert = vi.spyOn(dialogs, 'errorAlert').mockReturnValue();
  await fixture.componentInstance.resetPassword();
  expect(confirm).toHaveBeenCalledOnce();
  expect(server.seen('PATCH /password')).toEqual([]);

  for (const password of ['first1', 'second2']) {
    server.on('PATCH /tarvo/mobile/api/v1/admin/employees/current/password', { data: { password } });
    await fixture.componentInstance.resetPassword();
    expect(textOf(fixture)).toContain(password);
  }
  const sent = { ...ACCOUNT, login: 'a@b.test', pxz: settings.password_reset_token };
  expect(server.seen('PATCH /password')[0].body).toEqual(sent);

  server.on('PATCH /tarvo/mobile/api/v1/admin/employees/current/password', { error: { code: '404' } });
  await fixture.componentInstance.resetPassword();
  expect(alert).toHaveBeenCalledWith(404, 'NO_USER_FOUND');
});
