/*
 * Follows the app's tiles and notifications to their screens and back again. Both tests judge by
 * `top`, the last visible page of the stack in front, and compare its element name with the one
 * expected. Each step has to end where it began, because the next one clicks from there.
 */
import type { Page } from '@playwright/test';
import { expect, signIn, test } from './support';

test.use({ user: 'selma@nord.example' });

/** The screen that lies on top. */
const top = (page: Page) => page.locator('page-stack:not(.away) ion-nav > .ion-page:not(.ion-page-hidden)').last();

/**
 * Text of the tab button, matched as a part of its label, and element name of the screen the tab
 * opens with.
 */
const TABS = {
  Assets: 'page-tab-asset',
  Requests: 'page-tab-request',
  'Maint.': 'page-tab-maintenance',
  Stock: 'page-tab-stock',
};

/** A screen that can't show what it is about says why, and nothing else. */
async function expectRecord(page: Page) {
  // Waits for the count to fall to zero, so a load-state that goes away in time passes and one
  // that stays fails.
  await expect(top(page).locator('load-state')).toHaveCount(0);
  await expect(page.locator('ion-alert')).toHaveCount(0);
}

for (const [tab, home] of Object.entries(TABS)) {
  test(`every tile of the tab ${tab} leads to its screen, and back`, async ({ page, demo }) => {
    await signIn(page, demo.user);
    await page.locator('ion-tab-button', { hasText: tab }).click();
    await expect(top(page)).toHaveJSProperty('localName', home);
    const tiles = top(page).locator('.tile');
    // `all()` doesn't wait, so without this line the loop could run over no tiles and pass.
    await expect(tiles.first()).toBeVisible();
    for (const tile of await tiles.all()) {
      await test.step(await tile.innerText(), async () => {
        await tile.click();
        await expect(top(page)).not.toHaveJSProperty('localName', home);
        await expectRecord(page);
        await top(page).getByRole('button', { name: 'Back', exact: true }).click();
        // The tiles are looked up afresh in the top screen on each use, so home must be back
        // before the next click.
        await expect(top(page)).toHaveJSProperty('localName', home);
      });
    }
  });
}

test('every kind of notification leads to what it is about', async ({ page, demo, request }) => {
  const M = '/tarvo/mobile/api/v1';
  const login = await request.post(`${M}/login`, { data: { user_email: demo.user, user_password: 'demo' } });
  const headers = { Authorization: `Bearer ${(await login.json()).data.jwt}` };
  // The list comes either as `items` or inside `data`. An empty one gives undefined, and reading
  // its id below then throws.
  const firstOf = async (path: string, query = {}) => {
    const reply = await request.get(`${M}/${path}`, { headers, params: { p: 1, q: '', ...query } });
    const { data, items } = await reply.json();
    return (items ?? data.items)[0] as Record<string, number>;
  };
  const [reported, declined, permit] = [
    await firstOf('requests/requests', { page_type: 'all' }),
    await firstOf('requests/cancelled'),
    await firstOf('maintenance/permits'),
  ];
  // Kinds that open a list carry the id 0; the others name a record, some of them asked from the
  // server above.
  const kinds: [type: string, id: string | number, screen: string][] = [
    ['wo', 4001, 'page-wo-execute'],
    ['list_wo_resp', 0, 'page-wo-list'],
    ['list_wo_exec', 0, 'page-wo-list'],
    ['new_mr', reported['id']!, 'page-mr-view'],
    ['mr', reported['id']!, 'page-mr-view'],
    ['list_mr', 0, 'page-mr-list'],
    ['mr_cancelled', declined['id']!, 'page-mr-cancelled-view'],
    ['parameter', 'CO-502-PRES', 'page-asset-parameter'],
    ['sp', 'HY-1042', 'page-stock-spare-parts'],
    ['permit', permit['permit_id']!, 'page-wo-permits'],
    ['issue', 7101, 'page-stock-issues-create'],
    ['requisition', 7401, 'page-purchase-requisitions-create'],
    ['order', 7601, 'page-purchase-orders-create'],
    ['receipt', 7001, 'page-stock-receipts-create'],
    ['asset_movement', 'FL-602', 'page-asset-register-movement'],
  ];
  await signIn(page, demo.user);
  const bell = page.getByRole('button', { name: /^Notifications/ }).last();
  await expect(async () => {
    // The identifier is the position plus one, 1 for `wo` up to 15 for `asset_movement`. A retry
    // repeats the same ones, and the bell must still say 15.
    for (const [type, id] of kinds)
      await demo.push({ type, id, identifier: kinds.findIndex(([of]) => of === type) + 1, alert: `About ${type}.` });
    await expect(bell).toHaveAccessibleName(`Notifications (${kinds.length})`, { timeout: 500 });
  }).toPass();
  await bell.click();
  for (const [type, , screen] of kinds) {
    await test.step(type, async () => {
      // The full stop keeps "About mr." from matching "About mr_cancelled." as well.
      await page.locator('page-modal-notification').getByText(`About ${type}.`).click();
      await expect(top(page)).toHaveJSProperty('localName', screen);
      await expectRecord(page);
      await top(page).getByRole('button', { name: 'Back', exact: true }).click();
      await expect(top(page)).toHaveJSProperty('localName', 'page-modal-notification');
    });
  }
});
