import { expect, signIn, test } from './support';

// The browser names each request that the lost connection leaves behind.
test.use({ allowedErrors: [/socket\.io/] });

test('the bell counts what the server tells, and each entry opens its screen', async ({ page, demo }) => {
  const bell = page.getByRole('button', { name: /^Notifications/ }).last();
  /** Sent until it has arrived: a device that is just connecting again hears nothing. */
  const tell = (id: number, alert: string, unread: number) =>
    expect(async () => {
      await demo.push({ type: 'list_mr', alert, id, identifier: id });
      await expect(bell).toHaveAccessibleName(`Notifications (${unread})`, { timeout: 500 });
    }).toPass();

  await signIn(page, demo.user);
  await expect(bell).toHaveAccessibleName('Notifications');
  await tell(501, 'Two requests wait for you', 1);
  await demo.dropSockets();
  await tell(502, 'Three requests wait for you', 2);

  await bell.click();
  const list = page.locator('page-modal-notification');
  await demo.push({ type: 'list_mr', alert: 'Four requests wait for you', id: 503, identifier: 503 });
  const entries = list.locator('ion-item', { hasText: 'requests wait' });
  await expect(entries).toHaveText([/Four .*New/, /Three .*New/, /Two .*New/]);
  // Each tells its time in the user's way, also the one that came just now.
  await expect(entries.getByText(/^\d+ \w+ \d{4}, \d\d:\d\d:\d\d$/)).toHaveCount(3);

  await list.getByText('Two requests').click();
  await expect(page.locator('page-mr-list')).toBeVisible();
  await expect(bell).toHaveAccessibleName('Notifications (2)');
  await page.getByRole('button', { name: 'Back' }).last().click();
  await expect(list.getByText('New', { exact: true })).toHaveCount(2);
});
