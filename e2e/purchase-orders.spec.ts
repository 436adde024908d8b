import type { Page } from '@playwright/test';
import { loseAnswer, openStockTile, readLabels } from './documents';
import { answerAlert, expect, signIn, test } from './support';

const order = (page: Page) => page.locator('page-purchase-orders-create');

/** Two lines, whose prices no binary number can hold. */
async function createOrder(page: Page, description: string) {
  await openStockTile(page, 'Purchase Orders');
  await page.locator('page-purchase-orders-list').getByRole('button', { name: 'Add' }).click();
  const save = order(page).getByRole('button', { name: 'Save purchase order' });
  await expect(save).toBeDisabled();
  await order(page).locator('picker-row', { hasText: 'Supplier' }).click();
  await page.locator('page-modal-search-supplier').getByText('Hydraulik Brandt').click();
  await order(page).getByLabel('Description').fill(description);
  await save.click();
  await order(page).getByRole('button', { name: 'Add a spare part' }).click();
  const line = page.locator('page-purchase-orders-sp');
  await line.locator('ion-footer').getByRole('button', { name: 'Scan' }).click();
  for (const [code, quantity, price] of [
    ['HY-1107', '3', '0.1'],
    ['BE-4205', '100', '1.005'],
  ]) {
    // The next label is read as soon as a line is stored.
    await expect(line.locator('spare-part-chooser')).toContainText(code!);
    await expect(line.getByLabel('Quantity')).toBeFocused();
    await line.getByLabel('Quantity').fill(quantity!);
    await line.getByLabel('Unit Price').fill(price!);
    await line.getByRole('button', { name: 'Insert Spare Part' }).click();
  }
  await expect(line.locator('ion-list').last().locator('ion-item')).toHaveCount(2);
  await line.getByRole('button', { name: 'Close' }).click();
  await expect(order(page).locator('document-lines')).toContainText('0.30 EUR');
  await expect(order(page).getByText('100.80 EUR')).toBeVisible();
}

test.describe('an order that is approved in several steps', () => {
  test.use({ user: 'isabelle@nord.example' });

  test('two answer the same step: one decides, the other learns it', async ({ page, browser, demo }) => {
    await readLabels(page, 'HY-1107', 'BE-4205');
    await signIn(page, demo.user);
    await createOrder(page, 'For the standstill');
    await demo.rules(loseAnswer('POST A/admin/process_workflow_init'));
    await order(page).getByText('Submit Workflow').click();
    await answerAlert(page, 'OK', 'Are you sure');
    await expect(order(page).getByText('5. Submitted')).toBeVisible();
    await demo.clear();
    // It is not the buyer's turn.
    await expect(order(page).getByText('– Budget')).toBeVisible();
    await expect(order(page).getByRole('button', { name: 'Approve' })).toHaveCount(0);

    const open = async (who: string) => {
      const screen = await (await browser.newContext()).newPage();
      await signIn(screen, who);
      await openStockTile(screen, 'Purchase Orders');
      await screen.locator('page-purchase-orders-list ion-item', { hasText: 'For the standstill' }).click();
      return screen;
    };
    const answer = async (screen: Page, name: string, remarks: string) => {
      await order(screen).getByLabel('Remarks').fill(remarks);
      await order(screen).getByRole('button', { name }).click();
      await answerAlert(screen, 'OK', 'Are you sure');
    };
    const [first, second] = [await open('E121'), await open('E134')];
    await answer(first, 'Approve', 'Within the budget');
    await expect(order(first).getByText('– Einkaufsleitung')).toBeVisible();
    await answer(second, 'Reject', 'Too dear');
    await answerAlert(second, 'Close', 'in the meantime');
    await expect(order(second).locator('order-approval')).toContainText('Result: Approve Within the budget');
    await expect(order(second).getByText('– Einkaufsleitung')).toBeVisible();

    // The answer arrives, its confirmation doesn't: it is not given twice.
    await page.getByRole('button', { name: 'Back' }).last().click();
    const row = page.locator('page-purchase-orders-list ion-item', { hasText: 'For the standstill' });
    await row.click();
    await demo.rules(loseAnswer('POST A/admin/process_workflow'));
    await answer(page, 'Approve', 'Go');
    await expect(order(page).getByText('6. Validated')).toBeVisible();
    await expect(order(page).locator('order-approval ion-item')).toHaveCount(2);
    await page.getByRole('button', { name: 'Back' }).last().click();
    await expect(row).toContainText('6. Validated');
  });
});

test.describe('an order that one person approves', () => {
  test.use({ user: 'marta@nord.example' });

  test('stays as it was when the server refuses it, and is declined with a reason', async ({ page, demo }) => {
    await page.route('**/admin/basic_data*', async (route) => {
      const response = await route.fetch();
      const reply = await response.json();
      for (const entry of reply.data.config) if (entry.id === 81) entry.value = '0';
      await route.fulfill({ response, json: reply });
    });
    await readLabels(page, 'HY-1107', 'BE-4205');
    await signIn(page, demo.user);
    await createOrder(page, 'For the store');
    await demo.rules({
      match: 'PUT A/purchase/purchase_orders',
      times: 1,
      refuse: { code: 403, message: 'Not today' },
    });
    const submit = async () => {
      await order(page).getByText('Submit', { exact: true }).click();
      await page.locator('page-modal-search-employee').getByText('Luc Moreau').last().click();
    };
    await submit();
    await answerAlert(page, 'Close', 'Not today');
    await order(page).getByText('0. Created').click();
    await order(page).getByLabel('Description').fill('For the main store');
    await order(page).getByRole('button', { name: 'Save modifications' }).click();
    await expect(page.getByText('Successfully updated')).toBeVisible();
    const [saved] = await demo.requests('PUT', '/purchase/orders/');
    expect(saved!.body).toMatchObject({ order_status: 0 });

    await submit();
    await expect(order(page).getByText('5. Submitted')).toBeVisible();
    await order(page).getByText('Decline', { exact: true }).click();
    await page.locator('ion-alert input').fill('A second offer is missing');
    await answerAlert(page, 'Save', 'reason');
    await expect(order(page).getByText('9. Declined')).toBeVisible();
    await expect(order(page).locator('declined-note')).toContainText('Marta Nowak');
    await expect(order(page).locator('declined-note')).toContainText('A second offer is missing');
    await page.getByRole('button', { name: 'Back' }).last().click();
    const row = page.locator('page-purchase-orders-list ion-item', { hasText: 'For the main store' });
    await expect(row).toContainText('9. Cancelled');
  });
});
