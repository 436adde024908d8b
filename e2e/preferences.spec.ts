import { answerAlert, expect, signIn, test } from './support';

test('a user chooses another language and a scanner from the preferences', async ({ page, demo }) => {
  await page.addInitScript(() => {
    Object.assign(window, { deviceStandIn: { platform: 'android', scanner: () => 'WN-1' } });
  });
  await demo.rules({ match: 'GET /tarvo/mobile/version.php', body: { data: { version: '9.0.0' } } });
  await signIn(page, demo.user);
  await page
    .getByRole('button', { name: /^Notifications/ })
    .last()
    .click();
  await page.getByRole('button', { name: 'Preferences' }).click();

  const screen = page.locator('page-user-preferences');
  await expect(screen.getByText(demo.user)).toBeVisible();
  await expect(screen.getByText('Available')).toBeVisible();
  await screen.locator('ion-select').click();
  await page.getByRole('radio', { name: 'Speedata' }).click();
  await expect(page.locator('ion-toast')).toContainText('Successfully updated');

  await screen.getByText('Language').click();
  await page.getByText('繁體中文').click();
  await screen.getByText('更新日誌').click();
  await expect(page.locator('page-user-changelog')).toContainText('2.5.37');
});

test('an administrator finds an employee and gives them a new password', async ({ page }) => {
  await signIn(page, 'E106');
  await page.getByRole('button', { name: 'Administration' }).first().click();
  await page.getByPlaceholder('Search').fill('Mei Chen');
  await page.getByText('E126').click();
  await page.getByRole('button', { name: 'Reset password' }).click();
  await answerAlert(page, 'OK');
  await expect(page.locator('page-admin-employee-create').getByRole('status')).toContainText('demo');
});
