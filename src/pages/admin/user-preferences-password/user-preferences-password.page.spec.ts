import { TestBed } from '@angular/core/testing';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { OpenPage } from '../../../providers/navigation/open-page';
import { FakeServer } from '../../../testing/fake-server';
import { LoginMemory } from '../../session/login-memory';
import { UserPreferencesPasswordPage } from './user-preferences-password.page';

const PATH = '/tarvo/mobile/api/v1';

beforeEach(() => {
  const opened = new OpenPage('UserPreferencesPasswordPage', {}, true);
  TestBed.configureTestingModule({ providers: [{ provide: OpenPage, useValue: opened }] });
});

async function openPage(config18 = '') {
  vi.spyOn(TestBed.inject(BasicDataProvider), 'config').mockReturnValue(config18);
  const page = TestBed.createComponent(UserPreferencesPasswordPage).componentInstance;
  await Promise.resolve();
  return page;
}

describe('the new password', () => {
  it.each([
    ['', 'abcde1', true],
    ['', 'abcd1', false],
    ['4||||', 'abcd1', false],
    ['10||||whatever', 'abcdefgh1', false],
    ['10||||whatever', 'abcdefghi1', true],
    ['often', 'abcde1', true],
    ['', 'abcdefgh', false],
    ['', '12345678', false],
    ['', 'abc 1234', false],
    ['', 'abc_1234', false],
    ['', 'äbcdef12', false],
    ['', 'a1!.@#$%&*()^?~-', true],
  ])('with the setting "%s", "%s" is good: %s', async (config, password, good) => {
    const page = await openPage(config);
    Object.assign(page.passwordForm, { old_password: 'x', new_password: password, confirm_password: password });
    expect(page.isValid).toBe(good);
    page.passwordForm.confirm_password += '1';
    expect(page.isValid).toBe(false);
  });
});

it('carries a changed password on to the silent and the remembered login, and a refused one nowhere', async () => {
  const server = new FakeServer().on(`POST ${PATH}/login`, { data: { jwt: 'new' } });
  const alert = vi.spyOn(TestBed.inject(DialogProvider), 'stdAlert').mockResolvedValue(true);
  vi.spyOn(TestBed.inject(DialogProvider), 'presentToast').mockResolvedValue();
  const auth = TestBed.inject(AuthProvider);
  const memory = TestBed.inject(LoginMemory);
  await memory.write({ username: 'e101', password: 'old', remember_me: true });
  await auth.login({ user_email: 'e101', user_password: 'old' });
  auth.passwordExpired = true;
  const page = await openPage();
  Object.assign(page.passwordForm, { old_password: 'old', new_password: 'abcde1', confirm_password: 'abcde1' });

  server.on(`PUT ${PATH}/admin/employees/current/password`, { error: { code: '403' } });
  await page.changePasswd();
  expect(alert).toHaveBeenLastCalledWith('ALERT', 'OLD_PASSWORD_NOT_GOOD', 'CLOSE');
  expect(await page.canLeave()).toBe(false);
  expect(auth.currentUser?.user_password).toBe('old');

  server.on(`PUT ${PATH}/admin/employees/current/password`, { data: {} });
  await Promise.all([page.changePasswd(), page.changePasswd()]);
  expect(server.seen('PUT /password')).toHaveLength(2);
  expect(await page.canLeave()).toBe(true);
  await auth.refreshJWT();
  expect(server.seen('POST /login').at(-1)?.body).toMatchObject({ user_email: 'e101', user_password: 'abcde1' });
  await vi.waitFor(async () => expect((await memory.read())?.password).toBe('abcde1'));
});

it('knows its own change again when only the answer was lost', async () => {
  let password = 'old';
  const [login, refusal] = [{ data: { jwt: 'new' } }, { error: { code: 403 } }];
  type Body = { old_password?: string; new_password: string; user_password?: string };
  const server = new FakeServer()
    .on(`POST ${PATH}/login`, ({ body }: { body: Body }) => (body.user_password === password ? login : refusal))
    .on(`PUT ${PATH}/admin/employees/current/password`, ({ body }: { body: Body }) => {
      if (body.old_password !== password) return refusal;
      password = body.new_password;
      throw new TypeError('Connection lost');
    });
  const alert = vi.spyOn(TestBed.inject(DialogProvider), 'stdAlert').mockResolvedValue(true);
  vi.spyOn(TestBed.inject(DialogProvider), 'presentToast').mockResolvedValue();
  const auth = TestBed.inject(AuthProvider);
  await auth.login({ user_email: 'e101', user_password: 'old' });
  auth.passwordExpired = true;
  const page = await openPage();
  Object.assign(page.passwordForm, { old_password: 'old', new_password: 'abcde1', confirm_password: 'abcde1' });

  await page.changePasswd();
  expect(auth.passwordExpired).toBe(true);
  await page.changePasswd();
  expect([auth.passwordExpired, alert.mock.calls.length]).toEqual([false, 0]);
  expect(server.seen('POST /login')).toHaveLength(2);
});
