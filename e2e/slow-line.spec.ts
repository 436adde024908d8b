import { openStockTile, readLabels } from './documents';
import { answerAlert, expect, hold, openTile, openWorkOrder, signIn, test } from './support';

const READING = { timeout: 2_000 };

test.describe('a storekeeper who goes on before the answer', () => {
  test.use({ user: 'rosa@nord.example' });

  test('is not asked about one document over another', async ({ page, demo }) => {
    await readLabels(page, 'BL-5001');
    await signIn(page, demo.user);
    await openStockTile(page, 'Adjustments');
    const list = page.locator('page-stock-adjustments-list');
    await list.getByRole('button', { name: 'Add' }).click();
    const adjustment = page.locator('page-stock-adjustments-create');
    await adjustment.getByLabel('Description').fill('One set was torn');
    await adjustment.getByRole('button', { name: 'Save adjustment' }).click();
    await adjustment.getByRole('button', { name: 'Add a spare part' }).click();
    const line = page.locator('page-stock-adjustments-sp');
    await line.locator('ion-footer').getByRole('button', { name: 'Scan' }).click();
    await expect(line.getByLabel('Counted Quantity')).toBeFocused();
    await page.keyboard.type('3');
    await page.keyboard.press('Enter');
    await expect(line.locator('ion-list').nth(1)).toContainText('BL-5001');

    const answer = await hold(page, /stock\/adjustments\/\d+$/);
    await line.getByRole('button', { name: 'Close' }).click();
    const validate = adjustment.getByRole('button', { name: 'Validation' });
    await validate.click();
    await expect(validate).toHaveAttribute('aria-busy', 'true');
    await adjustment.getByRole('button', { name: 'Back' }).click();
    await list.locator('ion-item', { hasText: 'Yearly inventory' }).click();
    answer();
    await expect(adjustment.getByText('Browse spare parts (2000)')).toBeVisible();
    await expect(page.locator('ion-alert')).toHaveCount(0);
  });
});

test.describe('who corrects his own report twice', () => {
  test.use({ user: 'E127' });

  test('keeps both corrections', async ({ page, demo }) => {
    await signIn(page, demo.user);
    await openTile(page, 'My Requests');
    await page.locator('request-item', { hasText: 'Created' }).first().click();
    const view = page.locator('page-mr-view');
    const form = page.locator('page-mr-create');
    const edit = view.getByRole('button', { name: 'Edit' });
    await edit.click();
    const description = form.getByLabel('Request description');
    await description.fill('DANGER: water on the floor');
    await form.getByRole('button', { name: 'Save' }).click();
    await expect(page.getByText('Successfully updated')).toBeVisible();

    const answer = await hold(page, /requests\/requests\/\d+$/);
    await form.getByRole('button', { name: 'Back' }).click();
    await edit.click();
    await expect(edit).toHaveAttribute('aria-busy', 'true', READING);
    answer();
    await expect(description).toHaveValue('DANGER: water on the floor');
    await form.getByLabel('Request name').fill('Water');
    await form.getByRole('button', { name: 'Save' }).click();
    await expect(page.getByText('Successfully updated')).toBeVisible();
    await form.getByRole('button', { name: 'Back' }).click();
    await expect(view.getByText('DANGER: water on the floor')).toBeVisible();
  });
});

test('a technician who goes on before the answer finds his result and his words there', async ({ page, demo }) => {
  await signIn(page, demo.user);
  await openWorkOrder(page, demo, 4045);
  const order = page.locator('page-wo-execute');
  await order.getByRole('button', { name: 'Start', exact: true }).click();
  await answerAlert(page, 'OK');
  await order.locator('wo-tasks').getByRole('button', { name: 'Read the parameter' }).click();
  const task = page.locator('page-wo-execute-task');
  const reading = task.getByRole('textbox', { name: 'Reading' });
  await reading.fill('50');
  const taken = await hold(page, /\/readings\//);
  await reading.press('Enter');
  const done = task.getByRole('button', { name: 'Action Done' });
  await done.click();
  await expect(done).toHaveAttribute('aria-busy', 'true');
  taken();
  await expect(task).toContainText('Condition of the hoses');
  await task.getByRole('button', { name: 'Close' }).click();

  const feedback = order.locator('wo-feedback');
  const words = feedback.getByRole('textbox');
  await words.fill('The filter is clean');
  const saved = await hold(page, /maintenance\/sync$/);
  await feedback.getByRole('button', { name: 'Save' }).click();
  await words.pressSequentially('The belt is worn');
  saved();
  await expect(page.getByText('Successfully saved').last()).toBeVisible();
  await expect(words).toHaveValue('The belt is worn');
});
