import type { Page } from '@playwright/test';
import { expect, openTile, openWorkOrder, signIn, test } from './support';

test.use({ user: 'E133' });

const order = (page: Page) => page.locator('page-wo-execute');
const permit = (page: Page) => page.locator('page-wo-permits');
const alert = (page: Page, text: string) => page.getByRole('alertdialog').filter({ hasText: text });

async function answer(page: Page, text: string, button = 'OK') {
  await alert(page, text).getByRole('button', { name: button }).click();
  await expect(alert(page, text)).toBeHidden();
}

/** Answers a check in its own screen. */
async function check(page: Page, name: string, ...taps: string[]) {
  await permit(page).locator('permit-lines ion-item', { hasText: name }).click();
  for (const text of taps) await page.locator('ion-modal').getByText(text, { exact: true }).click();
  await expect(page.locator('ion-modal')).toHaveCount(0);
}

async function sign(page: Page) {
  await permit(page).getByRole('button', { name: 'Sign', exact: true }).click();
  await page.locator('page-modal-signature canvas').tap();
  await page.locator('page-modal-signature').getByRole('button', { name: 'OK' }).click();
  await answer(page, 'Are you sure');
}

test('work starts once its permit is signed at every level', async ({ page, demo }) => {
  await signIn(page, demo.user);
  await openWorkOrder(page, demo, 4023);
  await order(page).getByRole('button', { name: 'Work permits' }).click();
  await order(page).getByText('Create a work permit').click();
  const form = page.locator('page-wo-permits-create');
  await form.getByText('Work permit', { exact: true }).click();
  await page.locator('page-modal-search-wp').getByText('Work on gas pipes').click();
  await form.getByRole('button', { name: 'Save' }).click();
  await answer(page, 'Are you sure');
  await answer(page, 'Successful', 'Close');

  await order(page).getByText('Work on gas pipes').click();
  await permit(page).getByRole('button', { name: 'Confirm' }).click();
  await answer(page, 'level 1');
  for (const level of [1, 2]) {
    const section = permit(page)
      .locator('permit-level')
      .nth(level - 1);
    await section.getByRole('button', { name: 'Add' }).click();
    await page.locator('page-wo-permits-validators').getByPlaceholder('Search').fill(demo.user);
    await expect(page.locator('page-wo-permits-validators ion-item')).toHaveCount(1);
    await page.locator('page-wo-permits-validators').getByText('Hiroshi Ito').click();
    await expect(section.getByText('E133 Hiroshi Ito')).toBeVisible();
  }
  await permit(page).getByRole('button', { name: 'Confirm' }).click();
  await answer(page, 'Are you sure');

  await check(page, 'Valves closed', 'G1 main valve', 'G2 burner valve', 'Save');
  await check(page, 'Gas in the air', 'Below 10 % LEL');
  await sign(page);
  await check(page, 'Valid until', 'OK');
  await sign(page);
  await expect(permit(page).locator('status-badge')).toHaveText('6. Finished');

  await permit(page).getByRole('button', { name: 'Back' }).click();
  await order(page).getByRole('button', { name: 'Start', exact: true }).click();
  await answer(page, 'start');
  await expect(order(page).locator('status-badge').first()).toHaveText('5. On going');
});

test.describe('two people at one permit', () => {
  const [SIGNER, CREATOR] = ['E101', 'E104'];
  test.use({ user: SIGNER });

  async function openPermit(page: Page, who: string) {
    await signIn(page, who);
    await openTile(page, 'Work permits', 'Maint.');
    await page.locator('page-wo-permits-list ion-item', { hasText: '801 ' }).click();
    await expect(permit(page).locator('permit-lines').first()).toBeVisible();
  }

  test('nobody signs what they have not seen, and a form takes no signature back', async ({ page, browser }) => {
    const creator = await (await browser.newContext()).newPage();
    await openPermit(creator, CREATOR);
    await permit(creator).getByRole('button', { name: 'Add' }).first().click();
    const people = creator.locator('page-wo-permits-validators');
    await people.getByPlaceholder('Search').fill(CREATOR);
    await expect(people.locator('ion-item')).toHaveCount(1);
    await people.locator('ion-item').click();
    await expect(permit(creator).locator('permit-level').first()).toContainText(CREATOR);

    await openPermit(page, SIGNER);
    for (const [name, ...taps] of [
      ['Valves closed', 'G1 main valve', 'Save'],
      ['Gas in the air', 'Below 10 % LEL'],
    ] as [string, ...string[]][]) {
      const stored = page.waitForResponse((response) => response.request().method() === 'PATCH');
      await check(page, name, ...taps);
      await stored;
    }

    const form = creator.locator('page-wo-permits-create');
    await permit(creator).getByRole('button', { name: 'Edit' }).click();
    await form.getByRole('button', { name: 'Back' }).click();
    await expect(permit(creator)).toContainText('Below 10 % LEL');
    await check(creator, 'Gas in the air', '10 % LEL or more');
    await expect(permit(creator)).toContainText('10 % LEL or more');
    await permit(creator).getByRole('button', { name: 'Edit' }).click();
    await expect(form.getByLabel('Next sequence')).toHaveValue('1');

    await sign(page);
    await answer(page, 'changed in the meantime', 'Close');
    await expect(permit(page)).toContainText('10 % LEL or more');
    await sign(page);
    await expect(permit(page).locator('permit-level').first()).toContainText('Accepted');

    await form.getByRole('button', { name: 'Save' }).click();
    await check(creator, 'Valid until', 'OK');
    await expect(permit(creator).getByRole('button', { name: 'Sign', exact: true })).toBeVisible();
  });
});
