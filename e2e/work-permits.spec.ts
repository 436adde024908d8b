import type { Page } from '@playwright/test';
import { expect, openWorkOrder, signIn, test } from './support';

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
    if (level === 2) await section.getByRole('button', { name: 'Authorization #2' }).click();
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
