/*
 * Covers signing in and out: the tabs each user gets, the refusals shown, the behaviour without a
 * network or without reference data, the hosts that receive the password, and what is left over
 * for the next user. The conditions are made with page routes, the offline switch of the context
 * and rules on the demo object. Listeners for requests and sockets have to be attached before the
 * step they observe, since they hear nothing of what went before. trySignIn only submits the form,
 * which leaves room for a refusal.
 */
import type { Page } from '@playwright/test';
import { answerAlert, expect, signIn, test } from './support';

const SECRET = 'demo';
const TIMEOUT = 'Timeout, please check settings to server';

/** The hosts to which the page sends the password. */
function hostsThatLearnThePassword(page: Page): Set<string> {
  // Returned at once and filled later by the listener, so a caller attaches it before the login
  // and reads it afterwards.
  const hosts = new Set<string>();
  page.on('request', (request) => {
    // The quotes limit the match to the password as a whole JSON string: "demo" counts, demo
    // within a longer word does not. Without a body postData() is null, which simply becomes text
    // here.
    if (`${request.url()} ${request.postData()}`.includes(`"${SECRET}"`)) hosts.add(new URL(request.url()).host);
  });
  return hosts;
}

/**
 * Needs the login form on screen and does not wait for an outcome, so the caller has to await an
 * alert or the next screen.
 */
async function trySignIn(page: Page, who: string, password = SECRET) {
  await page.locator('input[name=user_email]').fill(who);
  await page.locator('input[name=user_password]').fill(password);
  await page.locator('input[name=user_password]').press('Enter');
}

test('shows each person the tabs of their own work', async ({ page }) => {
  for (const [who, tabs] of Object.entries({
    'jonas@nord.example': ['Assets', 'Requests', 'Maint.', 'Chats'],
    'amelie@nord.example': ['Assets', 'Stock'],
    E103: ['Requests'],
    E104: ['Assets', 'Requests', 'Maint.', 'Stock', 'Chats'],
    E105: ['Assets', 'Stock', 'Chats'],
  })) {
    await signIn(page, who);
    // Given an array, toHaveText wants exactly these labels in this order, so a tab too many fails
    // as well.
    await expect(page.locator('ion-tab-button ion-label')).toHaveText(tabs);
  }
});

for (const [rights, says] of Object.entries({ nothing: 'no functions', chat: 'Chat List' })) {
  test(`who may use ${rights === 'chat' ? 'the chat alone' : rights} can sign out`, async ({ page }) => {
    await page.route(/mobile.api.v1.login$/, async (route) => {
      // Only the POST gets altered rights. Other methods at this address go on to the next handler
      // or the network.
      if (route.request().method() !== 'POST') return route.fallback();
      const response = await route.fetch();
      const { data } = await response.json();
      const user_rights = rights === 'chat' ? [{ p: 53, u: 1 }] : [];
      // data is spread first, so that the replaced rights and the emptied workflows win over the
      // fetched ones. Status and headers stay those of the real response.
      await route.fulfill({ response, json: { data: { ...data, user_rights, workflows: [] } } });
    });
    await page.goto('/');
    await trySignIn(page, 'E110');
    await expect(page.getByText(says)).toBeVisible();
    const requests: string[] = [];
    // Attached after the login, so that only the requests of signing out are counted.
    page.on('request', (request) => requests.push(request.method()));
    // Two clicks arrive in quick succession, yet the session may be ended by one DELETE only.
    await page.getByRole('button', { name: 'Log out' }).dblclick();
    await expect(page.getByRole('button', { name: 'Sign In' })).toBeVisible();
    expect(requests.filter((method) => method === 'DELETE')).toHaveLength(1);
  });
}

test("gives the server's reason for refusing a login", async ({ page }) => {
  await page.goto('/');
  await trySignIn(page, 'jonas@nord.example', 'wrong');
  await answerAlert(page, 'OK', 'Login failed, email or/and password is incorrect');
  await trySignIn(page, 'dieter@nord.example');
  await answerAlert(page, 'OK', /590 Sorry, your account is locked/);
  await trySignIn(page, 'nora@nord.example');
  // The pattern leaves the middle of the message open and accepts an IPv4 as well as an IPv6
  // address.
  await answerAlert(page, 'OK', /591 Sorry, access .* Your current IP is [\d.:a-f]+/);
});

test.describe('without a network', () => {
  test.use({ allowedErrors: [/net::ERR_|503/] });

  test('nobody is sent to the configuration, or out of the app unasked', async ({ page, context }) => {
    const offline = 'it seems you are not connected';
    await page.goto('/');
    await trySignIn(page, 'E125', 'wrong');
    await answerAlert(page, 'OK', 'Login failed');
    // Switched only now because the page itself had to be loaded online. The same form must now
    // blame the connection and not the password.
    await context.setOffline(true);
    await trySignIn(page, 'E125');
    await answerAlert(page, 'OK', offline);
    await context.setOffline(false);
    await signIn(page, 'E125');
    await expect(page.getByRole('button', { name: 'New request' })).toBeVisible();
    await context.setOffline(true);
    await page.getByRole('button', { name: 'Log out' }).click();
    // Signing out offline has to ask first. Cancel leaves the user signed in, which the tab bar
    // shows.
    await answerAlert(page, 'Cancel', 'There is no network');
    await expect(page.locator('ion-tab-button').first()).toBeVisible();
  });

  test.describe('for the reference data', () => {
    test.use({ user: 'E125' });

    test('a new device waits, so that the first form has them', async ({ page, demo }) => {
      // The data come 1.5 seconds late. A form opened before they arrive would lack the choice 'At
      // once' that is looked for below.
      await demo.rules({ match: 'GET M/admin/basic_data', delay: 1_500 });
      await signIn(page, demo.user);
      await page.getByRole('button', { name: 'New request' }).click();
      await expect(page.getByRole('button', { name: 'At once', exact: true })).toBeVisible();
    });

    test('a new device tells that they are missing, and a form asks for them again', async ({ page, demo }) => {
      // The load at sign-in and the Retry use up the two 503 answers. After Cancel the app goes on
      // without the data, and the form's own request is the third, which gets through.
      await demo.rules({ match: 'GET M/admin/basic_data', status: 503, times: 2 });
      await signIn(page, demo.user);
      await answerAlert(page, 'Retry', 'could not be loaded');
      await answerAlert(page, 'Cancel', 'could not be loaded');
      await page.getByRole('button', { name: 'New request' }).click();
      await expect(page.getByRole('button', { name: 'At once', exact: true })).toBeVisible();
    });

    test('those of the last login serve', async ({ page, demo }) => {
      await signIn(page, demo.user);
      // Set between the two logins: the first one still receives the data, the second gets a 503
      // each time, as no times limits the rule. The form can then only be filled from what the
      // first login left behind.
      await demo.rules({ match: 'GET M/admin/basic_data', status: 503 });
      await signIn(page, demo.user);
      await page.getByRole('button', { name: 'New request' }).click();
      await expect(page.getByRole('button', { name: 'At once', exact: true })).toBeVisible();
    });
  });
});

test.describe('with an own server', () => {
  test.use({ allowedErrors: [/net::ERR_/] });

  for (const [name, address] of Object.entries({
    'that is no such server': 'other.test',
    'that cannot be reached': '127.0.0.1:8',
    'without an address': '',
  })) {
    test(`${name}, the password reaches nobody else`, async ({ page }) => {
      const hosts = hostsThatLearnThePassword(page);
      // The app calls this host from another origin. Without these headers the browser would
      // withhold the answer, and the case would look like a server that cannot be reached.
      const headers = { 'Access-Control-Allow-Origin': '*', 'Access-Control-Allow-Headers': '*' };
      await page.route('http://other.test/**', (route) => route.fulfill({ headers, json: { welcome: true } }));
      await page.goto('/');
      await page.getByRole('button', { name: 'Configuration' }).click();
      await page.getByRole('radio', { name: 'Other server #1' }).click();
      await page.getByPlaceholder('IP / domain name').first().fill(address);
      await page.getByRole('button', { name: 'Valid' }).click();
      await expect(page.locator('ion-modal')).toBeHidden();
      await trySignIn(page, 'jonas@nord.example');
      await answerAlert(page, 'OK', TIMEOUT);
      // Turned round on purpose of a subset check: the hosts seen must all be contained in the one
      // that was entered. No host at all passes too, as when the login is given up before the
      // password is sent.
      expect([address]).toEqual(expect.arrayContaining([...hosts]));
    });
  }

  test('takes it over once it has answered a test', async ({ page, baseURL }) => {
    // host includes the port, so it equals both what is typed into the dialog and what
    // hostsThatLearnThePassword collects.
    const { host } = new URL(baseURL!);
    await page.goto('/');
    await page.getByRole('button', { name: 'Configuration' }).click();
    await page.getByPlaceholder('IP / domain name').last().fill('127.0.0.1:8');
    await page.getByRole('button', { name: 'Test', exact: true }).last().click();
    await answerAlert(page, 'Close', TIMEOUT);
    await page.getByPlaceholder('IP / domain name').last().fill(host);
    await page.getByRole('button', { name: 'Test', exact: true }).last().click();
    await answerAlert(page, 'Close', 'Successful!');
    // The failed test left the dialog open for another entry; the successful one must close it
    // without a press on Valid.
    await expect(page.locator('ion-modal')).toBeHidden();
    // Attached after the tests of the address, so it sees the login alone. Here the password must
    // have gone to exactly one host.
    const hosts = hostsThatLearnThePassword(page);
    await trySignIn(page, 'jonas@nord.example');
    await expect(page.locator('ion-tab-button').first()).toBeVisible();
    expect([...hosts]).toEqual([host]);
  });
});

test.describe('after an administrator', () => {
  test.use({ user: 'E106' });

  for (const end of ['signs out', 'is thrown out']) {
    test(`who ${end}, a plain user gets nothing of theirs`, async ({ page, demo }) => {
      // A request without the header adds undefined, hence the type.
      const tokens = new Set<string | undefined>();
      page.on('request', (request) => tokens.add(request.headers()['authorization']));
      // The number of sockets open now, not of those ever opened. It has to go from 1 to 0 at the
      // end of the session and back to 1 for the next user.
      let sockets = 0;
      page.on('websocket', (socket) => {
        sockets++;
        socket.on('close', () => sockets--);
      });

      await signIn(page, 'E106');
      await expect(page.getByRole('button', { name: 'Administration' })).toBeVisible();
      await expect.poll(() => sockets).toBe(1);
      if (end === 'signs out') {
        await page.getByRole('button', { name: 'Log out' }).click();
      } else {
        await demo.expire();
        // The app's own attempt to renew the session has to use up this one refusal; otherwise it
        // would hit the login of the plain user below.
        await demo.rules({ match: 'POST M/login', refuse: { code: 401, message: 'Wrong password' }, times: 1 });
        await page.getByRole('button', { name: 'Error Messages' }).click();
        await answerAlert(page, 'Close', 'Sorry, your session expired');
      }
      // A copy of the administrator's tokens, taken before the set is cleared. From then on the
      // set holds only what the next user sends, and any overlap means that an old token was used
      // again.
      const old = [...tokens].filter((token) => token?.startsWith('Bearer '));
      await expect(page.getByRole('button', { name: 'Sign In' })).toBeVisible();
      await expect.poll(() => sockets).toBe(0);

      tokens.clear();
      await trySignIn(page, 'E123');
      await expect(page.locator('ion-tab-button ion-label')).toHaveText(['Assets', 'Stock']);
      await expect(page.getByRole('button', { name: 'Log out' })).toBeVisible();
      await expect(page.getByRole('button', { name: 'Administration' })).toBeHidden();
      await expect.poll(() => sockets).toBe(1);
      expect([...tokens].filter((token) => old.includes(token))).toEqual([]);
    });
  }
});
