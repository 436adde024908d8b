import { expect, openWorkOrder, signIn, test } from './support';

test.use({ user: 'E122' });

test('finds a closed work order and reads what came of each task', async ({ page, demo }) => {
  await signIn(page, demo.user);
  await page.getByRole('tab', { name: 'Maint.' }).click();
  await page.getByRole('button', { name: 'History' }).click();
  const search = page.locator('page-wo-history-search');
  await search.getByPlaceholder('Search').fill('9006');
  await expect(search.locator('ion-item')).toHaveCount(1);
  await search.getByText('9006 Weekly inspection').click();

  const view = page.locator('page-wo-history');
  await expect(view.getByText('8. Archived')).toBeVisible();
  await view.locator('task-group-heading').getByRole('button').click();
  await view
    .locator('ion-item', { has: page.locator('task-label') })
    .first()
    .click();
  const task = page.locator('page-wo-history-task');
  await expect(task.getByText('3. Problem Found')).toBeVisible();
  await expect(task.getByText('Cover loose, follow-up needed')).toBeVisible();
  await task.getByRole('button', { name: 'Close' }).click();

  await view.getByRole('button', { name: 'Create follow-up work order' }).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'OK' }).click();
  await expect(page.locator('page-wo-create').getByText('MC-302 Machining centre 2')).toBeVisible();
});

test('a link to a work order that was closed meanwhile shows it to read', async ({ page, demo }) => {
  await signIn(page, demo.user);
  await openWorkOrder(page, demo, 9006);
  const view = page.locator('page-wo-execute');
  await expect(view.getByText('8. Archived')).toBeVisible();
  await expect(view.getByRole('button', { name: 'Create follow-up work order' })).toBeVisible();
  await expect(view.getByRole('button', { name: /Archive|Cancel|Start|Add Myself/ })).toHaveCount(0);
  await view.getByRole('button', { name: 'Back', exact: true }).click();
  await expect(page.locator('page-modal-notification')).toBeVisible();
});
