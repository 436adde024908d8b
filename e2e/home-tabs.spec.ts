/*
 * Checks what the home tabs offer: the tiles of each role, the numbers on them, the way into the
 * community and a tab opened without network. Tiles are looked up among the visible ones, so those
 * of a tab in the background don't count. The role tests come from the table `people`, whose order
 * is part of what is expected.
 */
import type { Page } from '@playwright/test';
import { expect, signIn, test } from './support';

const tiles = (page: Page) => page.locator('.tile:visible .label');

/** What each role finds, tab by tab, from left to right. */
const people: Record<string, Record<string, string[]>> = {
  'hana@nord.example': {
    Requests: ['New request', 'My Requests', 'Declined requests'],
  },
  'amelie@nord.example': {
    Assets: ['Register'],
    Stock: [
      ...['Catalogue of articles', 'Spare parts', 'Receipts', 'Issues', 'Returns', 'Adjustments', 'Tools'],
      ...['Suppliers', 'Requisitions', 'Purchase Orders'],
    ],
  },
  'jonas@nord.example': {
    Assets: [
      ...['Register', 'Parameters', 'Error Messages', 'Calibrations', 'Moulds', 'Maintenance Plans', 'Documents'],
      ...['Trainings', 'Exams', 'Certificates', 'Tests'],
    ],
    Requests: ['New request', 'My Requests', 'Declined requests'],
    'Maint.': [
      ...['Create work order', 'Those I created', 'Work Orders To Execute', 'Those I am The Responsible', 'History'],
      'Work permits',
    ],
  },
};

// One test per person, so that a wrong tile for one role doesn't hide the result of the others.
for (const [who, tabs] of Object.entries(people)) {
  test(`${who} sees the tiles that are theirs`, async ({ page }) => {
    await signIn(page, who);
    const shown = await page.locator('ion-tab-button ion-label').allInnerTexts();
    // Compares the tabs in order, so a missing, extra or misplaced one fails. Chats is left out
    // because the table doesn't list it.
    expect(shown.map((text) => text.trim()).filter((tab) => tab !== 'Chats')).toEqual(Object.keys(tabs));
    for (const [tab, labels] of Object.entries(tabs)) {
      await page.locator('ion-tab-button', { hasText: tab }).click();
      // A list of texts demands the same number in the same order, and it's retried until the
      // tapped tab has replaced the last one.
      await expect(tiles(page)).toHaveText(labels);
    }
  });
}

test('tiles count what waits, and ask the server only once for a quick look around', async ({ page, demo }) => {
  // Chosen to cover a plain number, a pair with work waiting, a pair with none, and a zero on its
  // own.
  const indicators = {
    nb_created: 4,
    nb_execute: 2,
    nb_execute_total: 5,
    nb_resp: 3,
    nb_resp_to_do: 0,
    nb_wp_valid: 0,
  };
  await demo.rules({ match: 'GET M/admin/employees', body: { data: { indicators } } });
  await signIn(page, demo.user);
  await page.locator('ion-tab-button', { hasText: 'Maint.' }).click();

  const tile = (label: string) => page.locator('.tile:visible', { hasText: label });
  // `nb_execute` of `nb_execute_total`: 2 of 5. As 2 is above zero, the tile is marked as waiting.
  await expect(tile('Work Orders To Execute')).toHaveText(/2 \/ 5/);
  await expect(tile('Work Orders To Execute')).toHaveClass(/waits/);
  await expect(tile('Those I created')).toHaveText(/^\s*4\s*Those/);
  // `nb_resp_to_do` of `nb_resp`: 0 of 3. The total alone doesn't mark the tile.
  await expect(tile('Responsible')).toHaveText(/0 \/ 3/);
  await expect(tile('Responsible')).not.toHaveClass(/waits/);
  // With `nb_wp_valid` at 0 the tile shows its label and no number.
  await expect(tile('Work permits')).toHaveText(/^\s*Work permits\s*$/);

  await tile('History').click();
  await expect(tile('History')).toBeHidden();
  await page.getByRole('button', { name: 'Back' }).click();
  await page.locator('ion-tab-button', { hasText: 'Requests' }).click();
  await expect(tile('New request')).toBeVisible();
  // Opening a screen, coming back and changing the tab must all be served by the first answer.
  expect(await demo.requests('GET', '/indicators')).toHaveLength(1);
});

test('a new member of the community chooses a nickname and is signed on', async ({ page, demo }) => {
  await page.goto('/');
  await page.getByRole('button', { name: 'Configuration' }).click();
  await page.getByRole('button', { name: 'Change' }).click();
  await page.getByText('繁體中文').click();
  // Only the configuration may be left open before its button is clicked, which now has its label
  // in the chosen language.
  await expect(page.locator('ion-modal')).toHaveCount(1);
  await page.getByRole('button', { name: '關閉' }).click();
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await page.locator('input[name=user_email]').fill(demo.user);
  await page.locator('input[name=user_password]').fill('demo');
  await page.getByRole('button', { name: '登入' }).click();

  const open = page.getByRole('button', { name: '社群' });
  await open.click();
  await page.getByRole('button', { name: '稍後再說' }).click();
  // Putting the nickname off must tell the server, with exactly one DELETE.
  await expect.poll(() => demo.requests('DELETE', '/community_account/')).toHaveLength(1);

  await open.click();
  // Chinese characters, a space and quotation marks must reach the other site unchanged.
  await page.locator('ion-alert input').fill('維修達人 "Jo"');
  // Starts listening before the click, or the popup could open unnoticed; it's awaited only
  // afterwards.
  const site = page.waitForEvent('popup');
  await page.getByRole('button', { name: '進入社群' }).click();
  await expect((await site).getByText('Welcome 維修達人 "Jo" <wn-')).toBeVisible();
});

test.describe('without network', () => {
  test.use({ allowedErrors: [/ERR_INTERNET_DISCONNECTED/] });

  test('a tab that could not load without network says so, and loads when it is tapped again', async ({
    page,
    demo,
  }) => {
    // Nothing is loaded ahead.
    await page.addInitScript(() => (window.requestIdleCallback = () => 0));
    await signIn(page, demo.user);
    await expect(tiles(page).first()).toBeVisible();
    // The first tab is already on screen, so only the tab tapped next has to do without network.
    await page.context().setOffline(true);
    const requests = page.locator('ion-tab-button', { hasText: 'Requests' });
    await requests.click();
    await expect(page.locator('ion-toast')).toContainText('not connected to the network');
    await page.context().setOffline(false);
    // A second tap on the same tab must try again and not stay with the failed attempt.
    await requests.click();
    await expect(tiles(page).filter({ hasText: 'New request' })).toBeVisible();
  });
});
